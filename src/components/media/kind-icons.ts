import { cameraOutline, documentOutline, micOutline, videocamOutline } from 'ionicons/icons';

/** What stands for an attachment where there is no room for it. */
export const KIND_ICONS = {
  image: cameraOutline,
  video: videocamOutline,
  audio: micOutline,
  file: documentOutline,
};
