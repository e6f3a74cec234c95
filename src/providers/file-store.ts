import { initializeApp } from 'firebase/app';
import {
  connectStorageEmulator,
  getDownloadURL,
  getStorage,
  ref,
  uploadBytesResumable,
  type UploadTask,
} from 'firebase/storage';
import { wait } from '../device/waiting';
import { AppConfig } from '../editions/app-config';
import { serverAddress } from './api/api';

// A broken connection is waited for this long; the upload then goes on where it stopped.
const RETRY_TIMEOUT_MS = 2 * 60_000;
/** On a slow line, the smallest piece of a file takes half of it. */
const STANDSTILL_MS = 60_000;
const MOST_STANDSTILLS = 2;
const ANSWER_TIMEOUT_MS = 15_000;

const storage = getStorage(initializeApp(AppConfig.cloudProjectConfig));
storage.maxUploadRetryTime = RETRY_TIMEOUT_MS;
storage.maxOperationRetryTime = RETRY_TIMEOUT_MS;

if (AppConfig.localServices) {
  const { hostname, port, protocol } = new URL(serverAddress('/'));
  const secure = protocol === 'https:';
  connectStorageEmulator(storage, hostname, Number(port) || (secure ? 443 : 80));
  // The client expects local servers to speak plain http.
  if (secure) Object.assign(storage, { _protocol: 'https' });
}

/** A dead line holds a request for ever. The next one goes on with what the store has by then, unless that is in vain too. */
function endStandstill(upload: UploadTask) {
  let timer: ReturnType<typeof setTimeout>;
  const watch = (tries: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      if (!tries) return void upload.cancel();
      upload.pause();
      upload.resume();
      watch(tries - 1);
    }, STANDSTILL_MS);
  };
  const moved = () => watch(MOST_STANDSTILLS);
  moved();
  return { moved, end: () => clearTimeout(timer) };
}

async function silence(): Promise<never> {
  await wait(ANSWER_TIMEOUT_MS);
  throw new Error('The file store did not answer');
}

/** Puts a file into the community's cloud file store and returns the address at which everybody can read it. */
export async function storeFile(
  path: string,
  bytes: Blob,
  contentType: string,
  progress?: (percent: number) => void,
): Promise<string> {
  const place = ref(storage, path);
  const upload = uploadBytesResumable(place, bytes, { contentType });
  const watch = endStandstill(upload);
  upload.on('state_changed', ({ bytesTransferred, totalBytes }) => {
    watch.moved();
    progress?.(Math.round((100 * bytesTransferred) / totalBytes));
  });
  try {
    await upload;
  } finally {
    watch.end();
  }
  const address = () => Promise.race([getDownloadURL(place), silence()]);
  return address().catch(address);
}
