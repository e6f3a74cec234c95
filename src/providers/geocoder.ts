import { AppConfig } from '../editions/app-config';
import { type Api, serverAddress } from './api/api';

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
export async function geocode(api: Api, question: Question): Promise<FoundPlace | undefined> {
  const { status, results } = await (AppConfig.localServices ? askServer(api, question) : askMapService(question));
  return status === 'OK' ? results[0] : undefined;
}

function askServer(api: Api, question: Question): Promise<Answer> {
  const query: Record<string, string> =
    'placeId' in question
      ? { place_id: question.placeId }
      : { latlng: `${question.location.lat},${question.location.lng}` };
  return api.request('GET', `${AppConfig.geocoder}?${new URLSearchParams(query)}`, undefined, { headers: 'none' });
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
