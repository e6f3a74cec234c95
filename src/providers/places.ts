import { inject, Injectable } from '@angular/core';
import type { Position } from '../device/position';
import type { LocationAddress, PlaceSuggestion } from '../records/members';
import { Api } from './api/api';
import { type FoundPlace, geocode } from './geocoder';

/** A place that the server has stored for the member. */
export interface ChosenPlace {
  display_location: string;
  /** None for a place as large as a state. */
  city: string | null;
}

/** Finds places for the member, by name or by position, and stores the member's own. */
@Injectable({ providedIn: 'root' })
export class Places {
  private readonly api = inject(Api);

  async suggestions(query: string, signal?: AbortSignal): Promise<PlaceSuggestion[]> {
    const { predictions } = await this.api.post<{ predictions: PlaceSuggestion[] }>(
      '/util/google/location/suggestions',
      { query },
      { headers: 'none', signal },
    );
    return predictions;
  }

  at({ latitude, longitude }: Position): Promise<FoundPlace | undefined> {
    return geocode(this.api, { location: { lat: latitude, lng: longitude } });
  }

  withId(placeId: string): Promise<FoundPlace | undefined> {
    return geocode(this.api, { placeId });
  }

  async store(address: LocationAddress): Promise<void> {
    await this.api.post('/user/location/update', address, { headers: 'alt' });
  }
}
