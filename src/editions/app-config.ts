/** The edition of this build. A build for another edition puts that edition's file in this one's place. */
export { AppConfig } from './merrow';
