/** So many a browser opens to one server. */
const CONNECTIONS = 6;

const pendingPictures = (): HTMLImageElement[] =>
  [...document.images].filter(picture => !picture.complete && picture.hasAttribute('src'));

/** The browser lets go of these pictures, until the returned function is called. Most go on where they were. */
function setAside(pictures: HTMLImageElement[]): () => void {
  const addresses = pictures.map(picture => picture.getAttribute('src')!);
  for (const picture of pictures) picture.removeAttribute('src');
  return () =>
    pictures.forEach((picture, index) => {
      if (!picture.hasAttribute('src')) picture.setAttribute('src', addresses[index]);
    });
}

/**
 * Asks anew for the pictures that haven't come. A dead line holds them for ever, and with them the few connections that a
 * browser opens.
 */
export function freePictures(): void {
  // All of them let go first: those of one address share a request.
  setTimeout(setAside(pendingPictures()));
}

/**
 * Like `fetch`, for what somebody waits for. On a slow line pictures hold all connections for a minute: then one of them makes room,
 * and those that haven't begun don't take it.
 */
export async function fetchFirst(address: string, sent: RequestInit): Promise<Response> {
  const answer = fetch(address, sent);
  const pending = pendingPictures();
  // Their size stands at their beginning.
  const coming = new Set(pending.filter(picture => picture.naturalWidth).map(({ src }) => src));
  const staying = [...coming].slice(0, CONNECTIONS - 1);
  const isFull = coming.size >= CONNECTIONS;
  const goOn = setAside(isFull ? pending.filter(({ src }) => !staying.includes(src)) : []);
  try {
    return await answer;
  } finally {
    goOn();
  }
}
