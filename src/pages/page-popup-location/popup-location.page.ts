/*
 * Finds the member's locality in one of two ways and stores it on the server. Either the device's
 * position is turned into an address, or typed text brings suggestions of which one is taken.
 * `locationStatus` tells which way is in use, and both `ready` and `done` go by it. Both ways end
 * in `store`, which looks up the full place, saves it and closes with the short name and the city.
 */
import { Component, computed, type ElementRef, inject, linkedSignal, resource, signal, viewChild } from '@angular/core';
import { checkmark, locateOutline, locationOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { passFocus } from '../../components/layout/pass-focus';
import { currentPosition } from '../../device/position';
import { controlNames } from '../../providers/control-names';
import { closing } from '../../providers/navigation';
import { Analytics } from '../../providers/analytics';
import { messageOf } from '../../providers/api/failure';
import type { FoundPlace } from '../../providers/geocoder';
import { LanguagesProvider } from '../../providers/languages';
import { once } from '../../providers/once';
import { Overlays } from '../../providers/overlays';
import { ownTexts } from '../../providers/own-texts';
import { type ChosenPlace, Places } from '../../providers/places';
import { untilAnswered } from '../../providers/until-connected';
import type { PlaceSuggestion } from '../../records/members';
import { placeParts, shortPlace } from '../../text/places';

/** The member's locality, found by the phone or picked by name. Closes once the server has stored it. */
@Component({
  selector: 'page-popup-location',
  imports: [Icon],
  templateUrl: './popup-location.page.html',
  styleUrl: './popup-location.page.css',
  host: { '[class.typing]': "locationStatus() === 'specific'" },
})
export class PopupLocationPage {
  readonly close = closing<ChosenPlace>();

  private readonly analytics = inject(Analytics);
  private readonly finder = inject(Places);
  private readonly overlays = inject(Overlays);
  protected readonly names = controlNames();
  protected readonly labels = inject(LanguagesProvider).section('POPUPLOCATION');
  protected readonly ownTexts = ownTexts();

  private readonly passFocus = passFocus();

  protected readonly icons = { checkmark, locateOutline, locationOutline };
  /**
   * Empty until the member picks a way; `ready` and `done` treat that like 'specific'.
   */
  protected readonly locationStatus = signal<'' | 'current' | 'specific'>('');
  private readonly current_address = signal<FoundPlace | undefined>(undefined);
  protected readonly city = computed(() => shortPlace(this.current_address()?.formatted_address ?? ''));

  protected readonly typed = signal('');
  protected readonly picked = signal<PlaceSuggestion | undefined>(undefined);
  /**
   * What the field shows: the picked suggestion's description, or else the text as typed.
   */
  protected readonly specific_location = computed(() => this.picked()?.description ?? this.typed());
  private readonly box = viewChild<ElementRef<HTMLInputElement>>('box');
  private readonly doneButton = viewChild<ElementRef<HTMLButtonElement>>('doneButton');

  /**
   * Each new text starts a new search and aborts the one before, so a slow answer to an older text
   * can't replace a newer one.
   */
  protected readonly suggestions = resource({
    params: () => this.typed(),
    loader: ({ params, abortSignal }) => this.suggest(params, abortSignal),
  });
  /** The former list stays until the one for the new text has come. */
  protected readonly places = linkedSignal<PlaceSuggestion[] | undefined, PlaceSuggestion[]>({
    // Undefined while a search is running or after it failed, which lets the next step tell this
    // from a search that found nothing.
    source: () => (this.suggestions.hasValue() ? this.suggestions.value() : undefined),
    // An empty answer is a list too and clears the former one; just undefined keeps it. Before the
    // first answer the list is empty.
    computation: (found, former) => found ?? former?.value ?? [],
  });
  /**
   * Without a pick the first suggestion counts. It is read from the search itself, not from
   * `places`: that may still show rows for the former text, and one of those must not be stored
   * for the new one.
   */
  private readonly chosen = computed(
    () => this.picked() ?? (this.suggestions.hasValue() ? this.suggestions.value()[0] : undefined),
  );

  /**
   * By position an address must have been found; otherwise a suggestion must be picked or at hand,
   * so this turns false while a new text is being searched.
   */
  protected readonly ready = computed(() =>
    this.locationStatus() === 'current' ? !!this.current_address() : !!this.chosen(),
  );

  protected readonly detect = once(async () => this.finder.at(await currentPosition()));

  protected async fetchMyLocation(): Promise<void> {
    this.locationStatus.set('current');
    const ok = this.labels()['OK'];
    try {
      const found = await this.detect();
      // Also set when nothing was found, so that an address from an earlier attempt doesn't
      // remain.
      this.current_address.set(found);
      if (!found) await this.overlays.tell(this.ownTexts().no_place_near, { ok });
    } catch (error) {
      // The fallback text stands in where the error brings no message of its own.
      await this.overlays.tellFailure(error, { ok, fallback: this.ownTexts().no_position });
    }
  }

  protected selectLocation(kind: 'current' | 'specific'): void {
    this.analytics.track(` Membership - Location Popup - ${kind === 'specific' ? 'Manual' : 'Current'}`);
    this.locationStatus.set(kind);
    if (kind === 'specific') this.passFocus(this.box);
  }

  /** Takes the area as it is being typed; what the list shows follows from it. */
  protected getItems(text: string): void {
    // A pick belongs to the text it was made for. If it stayed, `specific_location` would go on
    // showing it over what is typed.
    this.picked.set(undefined);
    this.typed.set(text);
  }

  protected selectedPlace(place: PlaceSuggestion): void {
    this.picked.set(place);
    // Choosing a row leads straight on to the button that confirms it.
    this.passFocus(this.doneButton);
  }

  private async suggest(text: string, signal: AbortSignal): Promise<PlaceSuggestion[]> {
    // Blank text gets an empty list without a request.
    if (!text.trim()) return [];
    // The member would see an empty list and couldn't know why.
    const suggestions = await untilAnswered(
      () => this.finder.suggestions(text, signal),
      () => !signal.aborted,
    );
    return suggestions ?? [];
  }

  protected readonly done = once(async () => {
    if (this.locationStatus() === 'current') {
      const found = this.current_address();
      // The address is known already, so the lookup just returns it; null is sent as the name
      // because nothing was typed.
      if (found) await this.store(found.formatted_address, null, async () => found);
      return;
    }
    const place = this.chosen();
    if (!place) return;
    // Fixes a first suggestion that was taken by default, so the field shows the place that is
    // being stored.
    this.picked.set(place);
    // The typed text goes along as the name. A suggestion has just a description and an id, so the
    // full place is looked up by that id.
    await this.store(place.description, this.typed(), () => this.finder.withId(place.place_id));
  });

  /**
   * `find` is passed as a function so that the lookup runs under the same loading notice as the
   * saving.
   */
  private async store(text: string, name: string | null, find: () => Promise<FoundPlace | undefined>): Promise<void> {
    const parts = placeParts(text);
    const labels = this.labels();
    // Declared outside the try block because the catch needs it: if set, the place was found and
    // the failure came later.
    let components: FoundPlace | undefined;
    try {
      await this.overlays.during(labels['updating_location'], async () => {
        // Where no place is found, nothing is stored and the popup stays open.
        components = await find();
        if (components) await this.finder.store({ ...parts, name, components });
      });
      if (components) await this.close({ display_location: shortPlace(text), city: parts.city });
    } catch (error) {
      // What only got lost on the way can be tried again from here.
      if (components && messageOf(error)) await this.close();
      await this.overlays.tellFailure(error, { title: labels['alert'], ok: labels['OK'] });
    }
  }
}
