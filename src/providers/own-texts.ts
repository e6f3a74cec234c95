/*
 * Keeps the app's own short texts in English and Hindi and hands them out as a signal that follows
 * the member's language. `ownTexts` passes the table to `spoken`, which picks the entry for the
 * language in `GlobalStore`. `Overlays` finds the words for a refusal by its reason and puts a
 * number in place of `{{ megabytes }}`, so that mark has to stay letter for letter the same in
 * each translation. Both functions inject, so they must be called where Angular allows it, such as
 * in a field's initial value.
 */
import { computed, inject, type Signal } from '@angular/core';
import type { Language } from '../records/common';
import { GlobalStore } from './global-store';

/** What several places say without any label: communities don't send texts for these. One page's own stand with the page. */
const OWN_TEXTS = {
  english: {
    camera: 'Please allow this app to use your camera, then try again',
    clipboard: 'Please allow this app to copy texts, then try again',
    microphone: 'Please allow this app to use your microphone, then try again',
    photos: 'Please allow this app to use your photos, then try again',
    position: 'Please allow this app to use your location, then try again',
    wrong_format: 'Invalid file format',
    empty_file: 'This file is empty',
    no_sound: 'Nothing was recorded',
    too_large: 'Sorry, this is larger than {{ megabytes }} MB',
    video_failed: 'Failed to upload video please try again',
    most_photos: 'Up to ten photos can be attached at once; the others were left out',
    other_identity: 'Your mask was put on or taken off in the meantime, so nothing was saved',
    phone_digits: '*Please enter 10 digit phone number',
    published: 'Your card is posted. Refresh the feed to see it.',
    member: 'member',
    follower: 'follower',
    match: 'match with you',
    years: 'years',
    no_place_near: 'There is no town near you that we know. Please enter your area',
    no_position: 'Your location could not be found. Please enter your area',
    no_such_place: 'We found no such place',
    no_sharing: 'This could not be shared from here',
    out_of_zone: 'You no longer belong to this zone',
    cancel: 'Cancel',
    send: 'Send',
    no_results: 'Sorry, no results',
    topic: 'Topic',
    topics: 'Topics',
    related_cards: 'Related Cards',
  },
  hindi: {
    camera: 'कृपया इस ऐप को कैमरा इस्तेमाल करने दें, फिर दोबारा कोशिश करें',
    clipboard: 'कृपया इस ऐप को टेक्स्ट कॉपी करने दें, फिर दोबारा कोशिश करें',
    microphone: 'कृपया इस ऐप को माइक्रोफ़ोन इस्तेमाल करने दें, फिर दोबारा कोशिश करें',
    photos: 'कृपया इस ऐप को फ़ोटो इस्तेमाल करने दें, फिर दोबारा कोशिश करें',
    position: 'कृपया इस ऐप को लोकेशन इस्तेमाल करने दें, फिर दोबारा कोशिश करें',
    wrong_format: 'फ़ाइल का फ़ॉर्मैट सही नहीं है',
    empty_file: 'यह फ़ाइल खाली है',
    no_sound: 'कुछ रिकॉर्ड नहीं हुआ',
    too_large: 'माफ़ कीजिए, यह {{ megabytes }} MB से बड़ी है',
    video_failed: 'वीडियो अपलोड नहीं हो पाया, कृपया फिर कोशिश करें',
    most_photos: 'एक बार में दस फ़ोटो ही जोड़ी जा सकती हैं; बाकी छोड़ दी गईं',
    other_identity: 'इस बीच आपका मास्क चालू या बंद हुआ है, इसलिए कुछ सेव नहीं हुआ',
    phone_digits: '*कृपया 10 अंकों का फ़ोन नंबर लिखें',
    published: 'आपका कार्ड पोस्ट हो गया है। उसे देखने के लिए फ़ीड रिफ़्रेश करें।',
    member: 'सदस्य',
    follower: 'फ़ॉलोअर',
    match: 'आपसे मिलता है',
    years: 'साल',
    no_place_near: 'आपके पास का कोई शहर हमें नहीं मिला। कृपया अपना इलाका खुद लिखें',
    no_position: 'आपकी लोकेशन पता नहीं चल पाई। कृपया अपना इलाका खुद लिखें',
    no_such_place: 'ऐसी कोई जगह नहीं मिली',
    no_sharing: 'इसे यहाँ से शेयर नहीं किया जा सका',
    out_of_zone: 'अब आप इस ज़ोन में नहीं हैं',
    cancel: 'रद्द करें',
    send: 'भेजें',
    no_results: 'माफ़ कीजिए, कुछ नहीं मिला',
    topic: 'टॉपिक',
    topics: 'टॉपिक',
    related_cards: 'इससे जुड़े कार्ड',
  },
} satisfies Partial<Record<Language, Record<string, string>>>;

/**
 * The English texts decide which keys there are. `satisfies` above asks only for strings, so a key
 * missing in another language is noticed where the table is passed to `spoken`.
 */
type OwnTexts = Record<keyof typeof OWN_TEXTS.english, string>;

/** These texts in the member's language; in English where the app doesn't speak it. */
export function spoken<T>(texts: { english: T } & Partial<Record<Language, T>>): Signal<T> {
  // Takes the signal, not its value: a language read here would stay as it was at this moment.
  const { language } = inject(GlobalStore);
  // The fallback is for a whole entry, not text by text. For Tamil, which has none in `OWN_TEXTS`,
  // all texts come in English.
  return computed(() => texts[language()] ?? texts.english);
}

/**
 * Call the signal at each use, as `Overlays` does; texts taken out once and kept don't change with
 * the language.
 */
export const ownTexts = (): Signal<OwnTexts> => spoken<OwnTexts>(OWN_TEXTS);
