import type { UsageEvent } from '../shared/messages';
import type { Configuration } from './configuration';

/**
 * Counts which features are used, for a person who has not turned that off. Without a configured property
 * nothing is ever sent.
 */
export function createUsage(analytics: Configuration['analytics'], userId: string | undefined) {
  function post(hit: Record<string, string>) {
    if (!analytics?.property || !userId) return;
    const body = new URLSearchParams({ v: '1', tid: analytics.property, cid: userId, ...hit });
    void fetch(analytics.address, { method: 'POST', body }).catch(() => {});
  }
  return {
    event: ({ category, action, title }: UsageEvent) =>
      post({ t: 'event', ec: category, ea: action, el: title }),
    pageView: () => post({ t: 'pageview', dp: '/', dt: 'Open Window', dh: analytics?.site ?? '' }),
  };
}

export type Usage = ReturnType<typeof createUsage>;
