/** What the server says in these very words, whatever the member reads: the app acts on them. */
export const LOGIN_EXPIRED = 'Oops, your login is expired. Please login';
export const INVALID_TOKEN = 'Invalid token provided. Please try again';
export const HAS_LEFT = 'User no longer active';
export const IS_SUSPENDED = 'This user is inactive';

/** How it begins to say that a zone is full. */
export const ZONE_IS_FULL = {
  english: 'Sorry! You have exceeded to limit of',
  hindi: 'माफ़ करना! आप',
  kannada: 'ಕ್ಷಮಿಸಿ! ನೀವು',
};
