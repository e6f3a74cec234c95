/** Runs before all tests of the server: a new machine needs some seconds until it knows places. */
export { preparePlaces as setup } from './places/gazetteer.ts';
