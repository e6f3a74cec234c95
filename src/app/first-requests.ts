/**
 * Asks for what the first page needs while the app is still on its way: the answers are there before the page is. It is
 * loaded before everything else (angular.json) and so brings no library along. A request that the app doesn't ask for in
 * exactly these words is sent twice.
 */
import { isPhone } from '../device/platform';
import { askEarly } from '../providers/api/early-answers';

function stored<T>(key: string): T | null {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null');
  } catch {
    return null;
  }
}

askEarly({
  method: 'GET',
  path: `/util/get/labels/${encodeURIComponent(stored<string>('language') ?? 'english')}`,
  headers: 'none',
  token: '',
});

// A phone keeps the session in its keychain, which can't be asked yet.
const session = isPhone() ? null : stored<{ token: string }>('userData');
const token = session && (stored<string>('qltkn') || session.token);
if (session?.token && token) {
  askEarly({ method: 'GET', path: '/user/token/validate', headers: 'alt', token: session.token });
  askEarly({ method: 'GET', path: '/me/profile', headers: 'alt', token });
  askEarly({ method: 'GET', path: '/me/feed?page=1&page_size=10&version_number=', headers: 'auth', token });
  askEarly({ method: 'POST', path: '/flash_cards/list', body: { platform: 'web' }, headers: 'auth', token });
  askEarly({ method: 'POST', path: '/qcard/list', body: {}, headers: 'auth', token });
}
