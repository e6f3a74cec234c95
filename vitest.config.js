import { defineConfig } from 'vitest/config';

/** Long enough for a machine that is busy with other things. */
export const patience = { testTimeout: 60_000, hookTimeout: 60_000, expect: { poll: { timeout: 10_000 } } };

// Two kinds of tests run here; Angular's own command runs those beside the app's sources, by `vitest.unit.config.js`.
export default defineConfig({
  test: {
    // A browser and its server keep two cores busy.
    maxWorkers: '50%',
    projects: [
      {
        test: {
          name: 'server',
          include: ['server/**/*.test.ts', 'scripts/**/*.test.mjs'],
          globalSetup: 'server/test-setup.ts',
          ...patience,
        },
      },
      {
        test: {
          name: 'app',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/prepare.js',
          ...patience,
        },
      },
    ],
  },
});
