/** Filled in by a build that is given a server; a phone can't do without. */
declare const SERVER_URL: string | undefined;

/** Where the community's server is; "" for the address that the page came from. The same for every edition of a build. */
export const serverUrl = typeof SERVER_URL === 'string' ? SERVER_URL : '';
