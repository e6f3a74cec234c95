import { inject, Injectable } from '@angular/core';
import { AppConfig } from '../app/config/app-config';
import type { Position } from '../device/position';
import type { LocationAddress, PlaceSuggestion } from '../records/members.ts';
import { Api, serverAddress } from './api';

/** A place that the server has stored for the member. */
export interface ChosenPlace {
  display_location: string;
  /** None for a place as large as a state. */
  city: string | null;
}

/** A place as the geocoder knows it. Its other parts are passed on as they came. */
export interface FoundPlace {
  formatted_address: string;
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
    return this.geocode({ latlng: `${latitude},${longitude}` });
  }

  withId(place_id: string): Promise<FoundPlace | undefined> {
    return this.geocode({ place_id });
  }

  async store(address: LocationAddress): Promise<void> {
    await this.api.post('/user/location/update', address, { headers: 'alt' });
  }

  private async geocode(query: Record<string, string>): Promise<FoundPlace | undefined> {
    const answer = await fetch(`${serverAddress(AppConfig.geocoder)}?${new URLSearchParams(query)}`);
    const { status, results } = (await answer.json()) as { status: string; results: FoundPlace[] };
    return status === 'OK' ? results[0] : undefined;
  }
}
