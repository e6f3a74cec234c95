/*
 * Keeps the heading, message and button texts for a lost connection in five languages. Only
 * English is mandatory in the type, so a lookup by language can come back undefined and needs the
 * English entry to fall back on.
 */
import type { Language } from '../records/common';

export interface NoInternetTexts {
  no_internet: string;
  /**
   * A toast in `Overlays` shows this without `no_internet` above it, so it has to make sense by
   * itself.
   */
  reconnect: string;
  retry: string;
  cancel: string;
}

/** Built in, since they are needed exactly when no labels can be had. */
export const NO_INTERNET: Partial<Record<Language, NoInternetTexts>> & { english: NoInternetTexts } = {
  english: {
    no_internet: 'No internet?',
    reconnect: 'Connection dropped. Reconnect to WiFi or cellular data please.',
    retry: 'RETRY',
    cancel: 'Cancel',
  },
  kannada: {
    no_internet: 'ಇಂಟರ್ನೆಟ್ ಇಲ್ಲವೇ?',
    reconnect: 'ಸಂಪರ್ಕವನ್ನು ಕೈಬಿಡಲಾಗಿದೆ. ದಯವಿಟ್ಟು ವೈಫೈ ಅಥವಾ ಸೆಲ್ಯುಲಾರ್ ಡೇಟಾಗೆ ಮರುಸಂಪರ್ಕಿಸಿ.',
    retry: 'ಮರುಪ್ರಯತ್ನಿಸಿ',
    cancel: 'ಕ್ಯಾನ್ಸಲ್',
  },
  tamil: {
    no_internet: 'இணையம் இல்லையா?',
    reconnect: 'இணைப்பு கைவிடப்பட்டது. தயவுசெய்து வைஃபை அல்லது செல்லுலார் தரவுடன் மீண்டும் இணைக்கவும்.',
    retry: 'மீண்டும் முயற்சிக்கவும்',
    cancel: 'ரத்துசெய்',
  },
  hindi: {
    no_internet: 'इंटरनेट नहीं है?',
    reconnect: 'कनेक्शन गिरा दिया। कृपया वाईफाई या सेलुलर डेटा को फिर से कनेक्ट करें।',
    retry: 'पुन: प्रयास',
    cancel: 'रद्द करना',
  },
  telugu: {
    no_internet: 'ఇంటర్నెట్ లేదా?',
    reconnect: 'కనెక్షన్ పడిపోయింది. దయచేసి వైఫై లేదా సెల్యులార్ డేటాకు తిరిగి కనెక్ట్ చేయండి.',
    retry: 'తిరిగి ప్రయత్నించండి',
    cancel: 'కాన్సుల్',
  },
};
