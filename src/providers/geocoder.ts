import { AppConfig } from '../editions/app-config';
import { serverAddress } from './api/api';

const TIMEOUT_MS = 15_000;

/** A place as the geocoder knows it. Its other parts are passed on as they came. */
export interface FoundPlace {
  formatted_address: string;
}

type Question = { location: { lat: number; lng: number } } | { placeId: string };
type Answer = { status: string; results: FoundPlace[] };

interface MapService {
  maps: { Geocoder: new () => { geocode(question: Question): Promise<{ results: FoundPlace[] }> } };
}

/** Nothing when the geocoder knows no such place. */
export async function geocode(question: Question): Promise<FoundPlace | undefined> {
  const { status, results } = await (AppConfig.localServices ? askServer(question) : askMapService(question));
  return status === 'OK' ? results[0] : undefined;
}

async function askServer(question: Question): Promise<Answer> {
  const query: Record<string, string> =
    'placeId' in question
      ? { place_id: question.placeId }
      : { latlng: `${question.location.lat},${question.location.lng}` };
  const address = `${serverAddress(AppConfig.geocoder)}?${new URLSearchParams(query)}`;
  return (await fetch(address, { signal: AbortSignal.timeout(TIMEOUT_MS) })).json();
}

async function askMapService(question: Question): Promise<Answer> {
  const { maps } = await mapService();
  // It rejects what it doesn't find.
  return new maps.Geocoder().geocode(question).then(
    ({ results }) => ({ status: 'OK', results }),
    ({ code }) => ({ status: code ?? 'ERROR', results: [] }),
  );
}

/** The service comes as a script that puts itself on the window. */
function mapService(): Promise<MapService> {
  const loaded = () => (globalThis as { google?: MapService }).google;
  return new Promise((resolve, reject) => {
    const service = loaded();
    if (service) return resolve(service);
    const script = Object.assign(document.createElement('script'), { src: serverAddress(AppConfig.geocoder) });
    script.onload = () => resolve(loaded()!);
    script.onerror = () => reject(new Error('The map service did not load'));
    document.head.append(script);
  });
}
