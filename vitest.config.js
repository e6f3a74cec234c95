import { defineConfig } from 'vitest/config';

// Two kinds of tests run here; Angular's own command runs those beside the app's sources.
export default defineConfig({
  test: {
    // A browser and its server keep two cores busy.
    maxWorkers: '50%',
    projects: [
      { test: { name: 'server', include: ['server/**/*.test.ts'] } },
      {
        test: {
          name: 'app',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/prepare.js',
          testTimeout: 30_000,
          hookTimeout: 30_000,
          expect: { poll: { timeout: 10_000 } },
        },
      },
    ],
  },
});
