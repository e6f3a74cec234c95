import type { Route } from '../http/route.ts';
import { settingsRoutes } from './settings.ts';

/** Every endpoint of the server, a list per resource. */
export const routes: Route[] = [
  ...settingsRoutes,
];
