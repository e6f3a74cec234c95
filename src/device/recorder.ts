import { Refusal } from './refusal';

// Sound and pictures that every phone can play come first.
const FORMATS = {
  audio: ['audio/mp4', 'audio/webm', 'audio/ogg'],
  video: ['video/mp4', 'video/webm'],
};

/** Whether the app can listen by itself. On a page without a secure connection, browsers leave that to their file chooser. */
export const canListen = (): boolean => !!navigator.mediaDevices;

/** What camera or microphone hear and see, until `closeStream`. Asks the member for permission. */
export async function openStream(kind: 'audio' | 'video'): Promise<MediaStream> {
  const sight = kind === 'video' && { facingMode: 'environment', width: { ideal: 1280 } };
  try {
    return await navigator.mediaDevices.getUserMedia({ audio: true, video: sight });
  } catch {
    throw new Refusal(kind === 'video' ? 'camera' : 'microphone');
  }
}

export function closeStream(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

/** Records a stream from now on; the returned function ends that and hands over what was recorded. */
export function record(stream: MediaStream, kind: 'audio' | 'video'): () => Promise<Blob> {
  const mimeType = FORMATS[kind].find(format => MediaRecorder.isTypeSupported(format));
  const recorder = new MediaRecorder(stream, { mimeType });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => pieces.push(data);
  const ended = new Promise<Blob>(resolve => {
    recorder.onstop = () => resolve(new Blob(pieces, { type: recorder.mimeType.split(';')[0] }));
  });
  recorder.start();
  return () => {
    if (recorder.state !== 'inactive') recorder.stop();
    return ended;
  };
}
