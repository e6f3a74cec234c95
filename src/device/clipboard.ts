import { isPhone } from './platform';

export async function copyText(text: string): Promise<void> {
  if (isPhone()) {
    const { Clipboard } = await import('@capacitor/clipboard');
    return Clipboard.write({ string: text });
  }
  try {
    await write(text);
  } catch {
    // Some browsers allow it only once the finger that rests on the text lifts.
    await new Promise<void>((copied, failed) => {
      const lifted = () => void write(text).then(copied, failed);
      document.addEventListener('pointerup', lifted, { capture: true, once: true });
    });
  }
}

/** A page without a secure connection has no clipboard of its own, but may still copy. */
async function write(text: string): Promise<void> {
  if (navigator.clipboard) return navigator.clipboard.writeText(text);
  const fill = (event: ClipboardEvent) => {
    event.clipboardData?.setData('text/plain', text);
    event.preventDefault();
  };
  document.addEventListener('copy', fill);
  const isCopied = document.execCommand('copy');
  document.removeEventListener('copy', fill);
  if (!isCopied) throw new Error('Copying is not allowed now');
}
