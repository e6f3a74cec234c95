import { initializeApp } from 'firebase/app';
import { connectStorageEmulator, getDownloadURL, getStorage, ref, uploadBytesResumable } from 'firebase/storage';
import { AppConfig } from '../editions/app-config';
import { serverAddress } from './api/api';

// A broken connection is waited for this long; the upload then goes on where it stopped.
const RETRY_TIMEOUT_MS = 2 * 60_000;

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

/** Puts a file into the community's cloud file store and returns the address at which everybody can read it. */
export async function storeFile(
  path: string,
  bytes: Blob,
  contentType: string,
  progress?: (percent: number) => void,
): Promise<string> {
  const place = ref(storage, path);
  const upload = uploadBytesResumable(place, bytes, { contentType });
  upload.on('state_changed', ({ bytesTransferred, totalBytes }) =>
    progress?.(Math.round((100 * bytesTransferred) / totalBytes)),
  );
  await upload;
  return getDownloadURL(place);
}
