import type { Attachment } from '../../records/media';

/** Shows photos over the whole screen, to swipe through and to zoom. */
export async function viewPhotos(attachments: Attachment[], position: number): Promise<void> {
  const { default: PhotoSwipe } = await import('photoswipe');
  const dataSource = attachments.map(({ url }) => ({ src: url, width: innerWidth, height: innerHeight }));
  new PhotoSwipe({ dataSource, index: position }).init();
}
