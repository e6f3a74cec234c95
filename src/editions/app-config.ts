import { AppConfig } from 'edition';

/** The settings of this build's edition. `tsconfig.json` names its file; a build for another edition names that one's. */
export { AppConfig };

export const editionPictures = `assets/editions/${AppConfig.appName}/`;
