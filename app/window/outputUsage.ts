import { send } from './host';

/** Counts that something was done with results or scripts. */
export const tellUsage = (action: string) =>
  void send('usageEvent', { category: 'output', action, title: '' });
