import { isPhone } from './platform';
import { Refusal } from './refusal';

/** `isPressed`: while a finger rests on the text, some browsers don't allow it yet. */
export async function copyText(text: string, isPressed = false): Promise<void> {
  try {
    await write(text).catch(error => {
      if (!isPressed) throw error;
      return new Promise<void>((copied, failed) => {
        const lifted = () => void write(text).then(copied, failed);
        document.addEventListener('pointerup', lifted, { capture: true, once: true });
      });
    });
  } catch {
    throw new Refusal('clipboard');
  }
}

/** A page without a secure connection has no clipboard of its own, but may still copy. */
async function write(text: string): Promise<void> {
  if (isPhone()) {
    const { Clipboard } = await import('@capacitor/clipboard');
    return Clipboard.write({ string: text });
  }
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
