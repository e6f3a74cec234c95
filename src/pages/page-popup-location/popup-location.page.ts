import { Component, computed, inject, signal } from '@angular/core';
import { checkmark, locateOutline, locationOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { currentPosition } from '../../device/position';
import { Refusal } from '../../device/refusal';
import { closing } from '../../providers/navigation';
import { Analytics } from '../../providers/analytics';
import type { FoundPlace } from '../../providers/geocoder';
import { LanguagesProvider } from '../../providers/languages';
import { Overlays } from '../../providers/overlays';
import { type ChosenPlace, Places } from '../../providers/places';
import type { PlaceSuggestion } from '../../records/members';
import { placeParts, shortPlace } from '../../text/places';

/** The member's locality, found by the phone or picked by name. Closes once the server has stored it. */
@Component({
  selector: 'page-popup-location',
  imports: [Icon],
  templateUrl: './popup-location.page.html',
  styleUrl: './popup-location.page.css',
})
export class PopupLocationPage {
  readonly close = closing<ChosenPlace>();

  private readonly analytics = inject(Analytics);
  private readonly finder = inject(Places);
  private readonly overlays = inject(Overlays);
  protected readonly labels = inject(LanguagesProvider).section('POPUPLOCATION');

  protected readonly icons = { checkmark, locateOutline, locationOutline };
  protected readonly locationStatus = signal<'' | 'current' | 'specific'>('');
  protected readonly detecting = signal(false);
  private readonly current_address = signal<FoundPlace | undefined>(undefined);
  protected readonly city = computed(() => shortPlace(this.current_address()?.formatted_address ?? ''));

  protected readonly specific_location = signal('');
  protected readonly places = signal<PlaceSuggestion[]>([]);
  /** The list on screen may still belong to an earlier text. */
  private readonly answered = signal(false);
  private readonly picked = signal<PlaceSuggestion | undefined>(undefined);
  private typed = '';
  private search = new AbortController();
  private storing = false;

  protected readonly ready = computed(() =>
    this.locationStatus() === 'current'
      ? !!this.current_address()
      : !!this.picked() || (!!this.specific_location().trim() && this.answered() && this.places().length > 0),
  );

  protected async fetchMyLocation(): Promise<void> {
    this.locationStatus.set('current');
    if (this.detecting()) return;
    this.detecting.set(true);
    try {
      this.current_address.set(await this.finder.at(await currentPosition()));
    } catch (error) {
      if (error instanceof Refusal) await this.overlays.tellFailure(error, { ok: this.labels()['OK'] });
    } finally {
      this.detecting.set(false);
    }
  }

  protected selectLocation(kind: 'current' | 'specific'): void {
    this.analytics.track(` Membership - Location Popup - ${kind === 'specific' ? 'Manual' : 'Current'}`);
    this.locationStatus.set(kind);
  }

  protected async getItems(text: string): Promise<void> {
    this.search.abort();
    const { signal } = (this.search = new AbortController());
    this.typed = text;
    this.specific_location.set(text);
    this.picked.set(undefined);
    this.answered.set(false);
    try {
      this.places.set(await this.finder.suggestions(text, signal));
      this.answered.set(true);
    } catch {
      // The next letter asks again.
    }
  }

  protected selectedPlace(place: PlaceSuggestion): void {
    this.search.abort();
    this.picked.set(place);
    this.specific_location.set(place.description);
    this.places.set([]);
  }

  protected async done(): Promise<void> {
    if (this.locationStatus() === 'current') {
      const found = this.current_address();
      if (found) await this.store(found.formatted_address, null, async () => found);
      return;
    }
    const place = this.picked() ?? this.places()[0];
    if (!place) return;
    this.selectedPlace(place);
    await this.store(place.description, this.typed, () => this.finder.withId(place.place_id));
  }

  private async store(text: string, name: string | null, find: () => Promise<FoundPlace | undefined>): Promise<void> {
    if (this.storing) return;
    this.storing = true;
    const parts = placeParts(text);
    const labels = this.labels();
    let components: FoundPlace | undefined;
    try {
      await this.overlays.during(labels['updating_location'], async () => {
        components = await find();
        if (components) await this.finder.store({ ...parts, name, components });
      });
      if (components) await this.close({ display_location: shortPlace(text), city: parts.city });
    } catch (error) {
      // A place that couldn't even be looked up can be tried again from here.
      if (components) await this.close();
      await this.overlays.tellFailure(error, { title: labels['alert'], ok: labels['OK'] });
    } finally {
      this.storing = false;
    }
  }
}
