/**
 * Asks anew for the pictures that haven't come. A dead line holds them for ever, and with them the few connections that a
 * browser opens.
 */
export function freePictures(): void {
  const pending = [...document.images].filter(picture => !picture.complete && picture.hasAttribute('src'));
  const addresses = pending.map(picture => picture.getAttribute('src')!);
  for (const picture of pending) picture.removeAttribute('src');
  // All of them let go first: those of one address share a request.
  setTimeout(() =>
    pending.forEach((picture, index) => {
      if (!picture.hasAttribute('src')) picture.setAttribute('src', addresses[index]);
    }),
  );
}
