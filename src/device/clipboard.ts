import { isPhone } from './platform';

export async function copyText(text: string): Promise<void> {
  if (isPhone()) {
    const { Clipboard } = await import('@capacitor/clipboard');
    await Clipboard.write({ string: text });
  } else {
    await navigator.clipboard.writeText(text);
  }
}
