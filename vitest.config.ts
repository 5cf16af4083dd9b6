import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['app/**/*.test.ts', 'setup/**/*.test.ts', 'tests/**/*.test.ts'],
    // A test may read a stylesheet as text.
    css: { include: /\?raw$/ },
    testTimeout: 30_000,
    hookTimeout: 120_000,
  },
});
