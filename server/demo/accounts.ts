import type { FastifyInstance } from 'fastify';
import { forgiveTries, storeCode } from '../community/sign-in.ts';
import type { Database } from '../data/database.ts';

/** Signs in the members of the demo community, and nobody else. */
export const demoCode = 'merrow';
export const demoMember = 'asha@example.org';

/** To the demo's members the public code counts as just sent, as often as they come with it. */
export function keepDoorOpen(app: FastifyInstance, db: Database): void {
  app.addHook('preHandler', (request, _reply, done) => {
    if (request.routeOptions.url === '/user/login') {
      const { user_name, code } = Object(request.body) as Record<string, unknown>;
      const [name, typed] = [user_name, code].map(text => (typeof text === 'string' ? text.trim().toLowerCase() : ''));
      const known = db.value('SELECT 1 FROM demo_accounts WHERE user_name = ?', [name]);
      if (known && typed === demoCode) {
        forgiveTries(db, name);
        storeCode(db, name, demoCode);
      }
    }
    done();
  });
}
