/** A picture as the server takes it. */
export interface EncodedPicture {
  /** Base64, without the "data:" in front. */
  data: string;
  mimetype: string;
}

// Larger than any phone shows it, small enough to travel quickly.
const LONGEST_SIDE = 1600;
const QUALITY = 0.85;

/** Makes a picture small before it travels. Throws for what isn't a picture. */
export async function shrinkPicture(picture: Blob, longestSide = LONGEST_SIDE): Promise<Blob> {
  // Drawing an animation would leave its first frame alone.
  if (picture.type === 'image/gif') return picture;
  const bitmap = await createImageBitmap(picture);
  const scale = Math.min(1, longestSide / Math.max(bitmap.width, bitmap.height));
  if (scale === 1 && picture.type === 'image/jpeg') return picture;
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(bitmap.width * scale));
  canvas.height = Math.max(1, Math.round(bitmap.height * scale));
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
  bitmap.close();
  // Drawings and screenshots keep their sharp edges and clear ground.
  const type = picture.type === 'image/png' ? 'image/png' : 'image/jpeg';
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
