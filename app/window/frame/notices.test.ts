// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { showNotice } from './notices';

test('a notice that is told again and again stands there once, until it is told no more', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="notices"></div>';
  const shown = () => document.getElementById('notices')?.textContent;
  for (let second = 0; second < 10; second++) {
    showNotice('Saving');
    vi.advanceTimersByTime(1000);
    expect(shown()).toBe('Saving');
  }
  vi.advanceTimersByTime(5000);
  expect(shown()).toBe('');
});
