import { patience } from './vitest.config.js';

// The tests beside the app's sources. Angular's own command knows the rest.
export default { test: patience };
