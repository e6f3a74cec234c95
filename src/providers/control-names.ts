/*
 * Picks one of two complete tables of labels by the language in `GlobalStore` and hands it out as
 * a signal. Callers go through `controlNames()`, which uses `inject` and so has to run in an
 * injection context, such as a field initializer. Whoever reads a label through the signal follows
 * a change of language without asking again.
 */
import { computed, inject, Injectable, type Signal } from '@angular/core';
import { GlobalStore } from './global-store';

/**
 * Sets the keys for the other table too: a name added here needs its Hindi text before the code
 * compiles.
 */
const ENGLISH = {
  attach: 'Attach',
  attach_pictures: 'Attach pictures',
  back: 'Back',
  camera: 'Camera',
  cancel_upload: 'Cancel upload',
  card_options: 'Card options',
  characters_left: 'Characters left',
  close: 'Close',
  close_camera: 'Close camera',
  comments: 'Comments',
  dislike: 'Dislike',
  done: 'Done',
  edit: 'Edit',
  like: 'Like',
  loading: 'Loading',
  menu: 'Menu',
  more_discoveries: 'More discoveries',
  my_profile: 'My profile',
  new_card: 'New card',
  new_chat: 'New chat',
  next: 'Next',
  photos: 'Photos',
  photo_failed: 'This photo could not be loaded',
  picture: 'Picture',
  pinned: 'Pinned',
  previous: 'Previous',
  remove: 'Remove',
  remove_file: 'Remove file',
  remove_picture: 'Remove picture',
  remove_recording: 'Remove recording',
  remove_video: 'Remove video',
  search: 'Search',
  send: 'Send',
  share: 'Share',
  start_filming: 'Start filming',
  stop_filming: 'Stop filming',
  tabs: 'Tabs',
  take_photo: 'Take photo',
  to_end: 'To the newest message',
  to_top: 'Back to the top',
  unread: 'Unread',
  zoom: 'Zoom',
};

/**
 * The values widen to plain strings, so a translation is free in its text but not in its keys.
 */
type Names = typeof ENGLISH;

/**
 * The annotation makes a missing key a compile error, and a key that English lacks as well.
 */
const HINDI: Names = {
  attach: 'जोड़ें',
  attach_pictures: 'फ़ोटो जोड़ें',
  back: 'वापस',
  camera: 'कैमरा',
  cancel_upload: 'अपलोड रद्द करें',
  card_options: 'कार्ड के विकल्प',
  characters_left: 'बाकी अक्षर',
  close: 'बंद करें',
  close_camera: 'कैमरा बंद करें',
  comments: 'कमेंट',
  dislike: 'नापसंद',
  done: 'हो गया',
  edit: 'एडिट करें',
  like: 'पसंद',
  loading: 'लोड हो रहा है',
  menu: 'मेन्यू',
  more_discoveries: 'और नई बातें देखें',
  my_profile: 'मेरी प्रोफ़ाइल',
  new_card: 'नया कार्ड',
  new_chat: 'नई चैट',
  next: 'आगे',
  photos: 'फ़ोटो',
  photo_failed: 'यह फ़ोटो लोड नहीं हो पाई',
  picture: 'फ़ोटो',
  pinned: 'पिन किया हुआ',
  previous: 'पीछे',
  remove: 'हटाएँ',
  remove_file: 'फ़ाइल हटाएँ',
  remove_picture: 'फ़ोटो हटाएँ',
  remove_recording: 'रिकॉर्डिंग हटाएँ',
  remove_video: 'वीडियो हटाएँ',
  search: 'खोजें',
  send: 'भेजें',
  share: 'शेयर करें',
  start_filming: 'रिकॉर्डिंग शुरू करें',
  stop_filming: 'रिकॉर्डिंग रोकें',
  tabs: 'टैब',
  take_photo: 'फ़ोटो लें',
  to_end: 'सबसे नए मैसेज पर जाएँ',
  to_top: 'सबसे ऊपर जाएँ',
  unread: 'नहीं पढ़ा गया',
  zoom: 'बड़ा करें',
};

@Injectable({ providedIn: 'root' })
class ControlNames {
  private readonly language = inject(GlobalStore).language;
  /**
   * Only the exact value `hindi` selects the Hindi table. Both tables are constants, so a change
   * between two other languages yields the same object and notifies nobody.
   */
  readonly names = computed(() => (this.language() === 'hindi' ? HINDI : ENGLISH));
}

/**
 * What a screen reader says for controls that show only a sign: communities don't send texts for these. English where the
 * app doesn't speak the member's language.
 */
export const controlNames = (): Signal<Names> => inject(ControlNames).names;
