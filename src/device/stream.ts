import { loadPart } from './app-parts';

/** Plays a streamed film and returns how to let go of it. Where neither the library nor the browser knows streams, nothing plays. */
export async function playStream(video: HTMLVideoElement, address: string): Promise<() => void> {
  // A browser may refuse to begin by itself; the member can.
  const begin = () => void video.play().catch(() => undefined);
  const { default: Player } = await loadPart(() => import('hls.js/light'));
  if (Player.isSupported()) {
    const player = new Player();
    player.on(Player.Events.MANIFEST_PARSED, begin);
    // Where there is no stream, the browser would go on as if one were to come.
    player.on(Player.Events.ERROR, (_, { fatal }) => {
      if (fatal && !player.levels.length) player.detachMedia();
    });
    player.loadSource(address);
    player.attachMedia(video);
    return () => player.destroy();
  }
  if (video.canPlayType('application/vnd.apple.mpegurl')) {
    video.addEventListener('loadedmetadata', begin, { once: true });
    video.src = address;
  }
  return () => video.removeAttribute('src');
}
