import type { WindowCalls } from '../shared/messages';
import { type MainWindow, mainWindow } from './mainWindow';

type Answers = { [Name in keyof WindowCalls]?: WindowCalls[Name]['answer'] };

/** For tests: a window that notes all that it is told, and gives the same answers every time. */
export function fakeWindow(answers: Answers = {}): { window: MainWindow; told: unknown[] } {
  const told: unknown[] = [];
  const send = async (name: keyof WindowCalls, ...ask: unknown[]) => {
    told.push([name, ...ask]);
    return answers[name];
  };
  return {
    window: mainWindow(
      async () => ({ send: send as never }),
      () => {},
    ),
    told,
  };
}
