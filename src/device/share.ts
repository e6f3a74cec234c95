import { isPhone } from './platform';

export type ShareWay = 'email' | 'whatsapp' | 'facebook' | 'twitter' | 'instagram';

export interface SharedText {
  text: string;
  /** What the text is about; the only thing that Facebook's page takes. */
  link: string;
  /** Address of a picture, where the other app takes one. */
  image?: string;
  subject?: string;
  recipient?: string;
}

/** "missing": this phone or browser has no such way. */
type ShareOutcome = 'shared' | 'cancelled' | 'missing';

const APP_SWITCH_TIMEOUT_MS = 2500;

/** Hands a text to another app, or to its web page in a browser. Call it within the tap itself, or browsers refuse. */
export function shareVia(way: ShareWay, shared: SharedText): Promise<ShareOutcome> {
  const text = encodeURIComponent(shared.text);
  switch (way) {
    case 'email': {
      const subject = encodeURIComponent(shared.subject ?? '');
      const address = `mailto:${shared.recipient ?? ''}?subject=${subject}&body=${text}`;
      return isPhone() ? openApp(address) : openMail(address);
    }
    case 'whatsapp':
      return isPhone() ? openApp(`whatsapp://send?text=${text}`) : openPage(`https://wa.me/?text=${text}`);
    case 'twitter':
      return isPhone() ? openApp(`twitter://post?message=${text}`) : openPage(`https://x.com/intent/post?text=${text}`);
    case 'facebook': {
      const link = encodeURIComponent(shared.link);
      return isPhone() ? openSheet(shared) : openPage(`https://www.facebook.com/sharer/sharer.php?u=${link}`);
    }
    case 'instagram':
      return openSheet(shared);
  }
}

/** The other app comes to the front at once; where this one stays in front there is no other. */
function openApp(address: string): Promise<ShareOutcome> {
  return new Promise(resolve => {
    document.addEventListener('visibilitychange', () => resolve('shared'), { once: true });
    setTimeout(() => resolve('missing'), APP_SWITCH_TIMEOUT_MS);
    location.href = address;
  });
}

/** A browser doesn't tell what became of it. */
async function openMail(address: string): Promise<ShareOutcome> {
  location.href = address;
  return 'shared';
}

async function openPage(address: string): Promise<ShareOutcome> {
  const page = window.open(address, '_blank');
  if (!page) return 'missing';
  page.opener = null;
  return 'shared';
}

/** Facebook and Instagram take a text only from the system's own list of apps. */
async function openSheet({ text, image }: SharedText): Promise<ShareOutcome> {
  try {
    if (isPhone()) {
      const { Share } = await import('@capacitor/share');
      await Share.share({ text, url: image });
    } else if (navigator.share) {
      await navigator.share({ text, url: image });
    } else {
      return 'missing';
    }
    return 'shared';
  } catch (error) {
    const isCancelled = /cancel|abort/i.test(`${(error as Error).name} ${(error as Error).message}`);
    return isCancelled ? 'cancelled' : 'missing';
  }
}
