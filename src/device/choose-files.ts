interface Choosing {
  /** For example "video/*"; left out, every kind may be chosen. */
  accept?: string;
  several?: boolean;
  /** Opens the camera or the recorder of a phone's browser instead of its files. */
  capture?: boolean;
}

/**
 * Opens the system's file chooser; nothing chosen is an empty list.
 * Browsers allow it only within a tap, so nothing may be awaited before.
 */
export function chooseFiles({ accept = '', several = false, capture = false }: Choosing = {}): Promise<File[]> {
  const chooser = document.createElement('input');
  chooser.type = 'file';
  chooser.accept = accept;
  chooser.multiple = several;
  if (capture) chooser.setAttribute('capture', 'environment');
  // Outside the document, an iPhone short of memory drops it while the member is still choosing.
  chooser.hidden = true;
  document.body.append(chooser);
  return new Promise(resolve => {
    const end = (files: Iterable<File>) => {
      chooser.remove();
      resolve([...files]);
    };
    chooser.onchange = () => end(chooser.files ?? []);
    chooser.oncancel = () => end([]);
    chooser.click();
  });
}
