import { animationWithoutTraces } from './traces';

/** A picture as the server takes it. */
export interface EncodedPicture {
  /** Base64, without the "data:" in front. */
  data: string;
  mimetype: string;
}

/** A part of a picture; everything as a share of its width or height. */
export interface PictureArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

// Larger than any phone shows it, small enough to travel quickly.
const LONGEST_SIDE = 1600;
const QUALITY = 0.85;
// Ten of them still fit into one request.
const HEAVIEST_DRAWING = 2 ** 20;

/** The picture, or a part of it, as large as it is needed. */
function drawn(picture: ImageBitmap, area: PictureArea = { x: 0, y: 0, width: 1, height: 1 }): HTMLCanvasElement {
  const [left, top] = [picture.width * area.x, picture.height * area.y];
  const [width, height] = [picture.width * area.width, picture.height * area.height];
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  canvas.getContext('2d')!.drawImage(picture, left, top, width, height, 0, 0, canvas.width, canvas.height);
  return canvas;
}

/** The chosen part as a picture of its own. It loses nothing yet: that happens once, before it travels. */
export const cutPicture = (picture: ImageBitmap, area: PictureArea, type: string): Promise<Blob> =>
  encodeCanvas(drawn(picture, area), type, 1);

/**
 * Makes a picture small before it travels, and leaves behind what it tells of its place and its owner: whatever its size,
 * it is drawn anew. Throws for what isn't a picture.
 */
export async function shrinkPicture(picture: Blob): Promise<Blob> {
  // Drawing an animation would leave its first frame alone.
  if ((await picture.slice(0, 3).text()) === 'GIF') return animationWithoutTraces(picture);
  const bitmap = await createImageBitmap(picture);
  const canvas = drawn(bitmap);
  bitmap.close();
  if (picture.type === 'image/png') {
    // Drawings and screenshots keep their sharp edges and clear ground, unless photos in them make them heavy.
    const drawing = await encodeCanvas(canvas, 'image/png');
    if (drawing.size <= HEAVIEST_DRAWING) return drawing;
  }
  // Where a picture is clear, JPEG would be black.
  const context = canvas.getContext('2d')!;
  context.globalCompositeOperation = 'destination-over';
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  return encodeCanvas(canvas, 'image/jpeg');
}

function encodeCanvas(canvas: HTMLCanvasElement, type: string, quality = QUALITY): Promise<Blob> {
  return new Promise((resolve, reject) =>
    canvas.toBlob(blob => (blob ? resolve(blob) : reject(new Error('Picture not encoded'))), type, quality),
  );
}

export async function encodePicture(picture: Blob): Promise<EncodedPicture> {
  const address = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(picture);
  });
  return { data: address.slice(address.indexOf(',') + 1), mimetype: picture.type };
}
