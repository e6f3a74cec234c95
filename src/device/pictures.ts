import { animationWithoutTraces } from './traces';

/** A picture as the server takes it. */
export interface EncodedPicture {
  /** Base64, without the "data:" in front. */
  data: string;
  mimetype: string;
}

// Larger than any phone shows it, small enough to travel quickly.
const LONGEST_SIDE = 1600;
const QUALITY = 0.85;
// Ten of them still fit into one request.
const HEAVIEST_DRAWING = 2 ** 20;

/**
 * Makes a picture small before it travels, and leaves behind what it tells of its place and its owner: whatever its size,
 * it is drawn anew. Throws for what isn't a picture.
 */
export async function shrinkPicture(picture: Blob): Promise<Blob> {
  // Drawing an animation would leave its first frame alone.
  if ((await picture.slice(0, 3).text()) === 'GIF') return animationWithoutTraces(picture);
  const bitmap = await createImageBitmap(picture);
  const scale = Math.min(1, LONGEST_SIDE / Math.max(bitmap.width, bitmap.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(bitmap.width * scale));
  canvas.height = Math.max(1, Math.round(bitmap.height * scale));
  const context = canvas.getContext('2d')!;
  context.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
  bitmap.close();
  if (picture.type === 'image/png') {
    // Drawings and screenshots keep their sharp edges and clear ground, unless photos in them make them heavy.
    const drawing = await encodeCanvas(canvas, 'image/png');
    if (drawing.size <= HEAVIEST_DRAWING) return drawing;
  }
  // Where a picture is clear, JPEG would be black.
  context.globalCompositeOperation = 'destination-over';
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  return encodeCanvas(canvas, 'image/jpeg');
}

export function encodeCanvas(canvas: HTMLCanvasElement, type: string): Promise<Blob> {
  return new Promise((resolve, reject) =>
    canvas.toBlob(blob => (blob ? resolve(blob) : reject(new Error('Picture not encoded'))), type, QUALITY),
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
