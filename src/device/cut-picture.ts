import { encodeCanvas } from './pictures';

/** A part of a picture; everything as a share of its width or height. */
export interface PictureArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

const LONGEST_SIDE = 1600;

/** The chosen part as a picture of its own, no larger than phones show it. */
export function cutPicture(picture: ImageBitmap, area: PictureArea, type: string): Promise<Blob> {
  const width = picture.width * area.width;
  const height = picture.height * area.height;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  const [left, top] = [picture.width * area.x, picture.height * area.y];
  canvas.getContext('2d')!.drawImage(picture, left, top, width, height, 0, 0, canvas.width, canvas.height);
  return encodeCanvas(canvas, type);
}
