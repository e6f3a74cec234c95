import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  contentChild,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  TemplateRef,
} from '@angular/core';
import { spoken } from '../../providers/own-texts';
import type { MemberSummary } from '../../records/members';
import { inSteps } from '../layout/in-steps';
import { keepPlace } from '../layout/keep-place';

const FIRST = 5;
/** The browser spares itself what is far from the screen, in groups of so many rows. */
const GROUP = 25;

/** How a section draws each of its members: `<member-row *eachMember="let member" [member]="member" … />`. */
@Directive({ selector: 'ng-template[eachMember]' })
export class EachMember {
  readonly template = inject<TemplateRef<{ $implicit: MemberSummary }>>(TemplateRef);

  static ngTemplateContextGuard(_: EachMember, context: unknown): context is { $implicit: MemberSummary } {
    return !!context;
  }
}

/** One of the lists that a search for people finds, with its first rows until the member wants all. Without members it is not there. */
@Component({
  selector: 'match-section',
  imports: [NgTemplateOutlet],
  template: `
    @if (members().length) {
      @if (heading() || all() !== undefined) {
        <div class="head">
          <h2 class="caps">{{ heading() }}</h2>
          @if (all() !== undefined) {
            <label>
              {{ texts().all }}
              <input
                #box
                type="checkbox"
                [attr.aria-label]="texts().all + ': ' + heading()"
                [checked]="all()"
                (change)="allTapped.emit(box.checked)"
              />
            </label>
          }
        </div>
      }
      <div class="card">
        @for (group of list.groups(); track $index) {
          <div class="group" [style.--rows]="group.length">
            @if ($index < list.drawn()) {
              @for (member of group; track $index) {
                <ng-container [ngTemplateOutlet]="row().template" [ngTemplateOutletContext]="{ $implicit: member }" />
              }
            }
          </div>
        }
        @if (isOpen() || hasMore()) {
          <button type="button" class="button text" (click)="fold(button)" #button>
            {{ isOpen() ? texts().less : texts().more }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .head {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      min-height: 44px;
      padding: 0 16px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 16px;
      min-height: 44px;
      font: var(--type-second);
    }
    .card {
      padding: 8px 0;
    }
    .group {
      contain-intrinsic-size: auto calc(var(--rows) * 76px);
      content-visibility: auto;
    }
    .group:empty {
      min-height: calc(var(--rows) * 76px);
    }
    .button {
      display: flex;
      width: 100%;
    }
  `,
})
export class MatchSection {
  readonly heading = input<string>();
  readonly members = input.required<readonly MemberSummary[]>();
  /** Without it, all rows show at once, and more may come while others are read below. */
  readonly folds = input(true);
  /** How many rows show; a list unfolded once keeps as many when it changes. */
  readonly rows = signal(FIRST);
  /** Whether the box for the whole list is ticked; without it there is no such box. */
  readonly all = input<boolean>();
  readonly allTapped = output<boolean>();

  protected readonly texts = spoken({
    english: { all: 'Select all', more: 'View More...', less: 'View Less' },
    hindi: { all: 'सभी चुनें', more: 'और दिखाएँ...', less: 'कम दिखाएँ' },
  });
  protected readonly row = contentChild.required(EachMember);
  protected readonly isOpen = computed(() => this.rows() !== FIRST);
  private readonly shown = computed(() => (this.folds() ? this.members().slice(0, this.rows()) : this.members()));
  protected readonly hasMore = computed(() => this.shown().length < this.members().length);
  /** Those not drawn yet have their room already. */
  protected readonly list = inSteps(this.shown, GROUP);
  private readonly injector = inject(Injector);

  constructor() {
    const { nativeElement: host } = inject<ElementRef<HTMLElement>>(ElementRef);
    const destroyed = inject(DestroyRef);
    afterNextRender(async () => {
      const scroller = this.folds() ? null : await host.closest('ion-content')?.getScrollElement();
      if (scroller && !destroyed.destroyed) destroyed.onDestroy(keepPlace(scroller, host, 'member-row'));
    });
  }

  foldUp(): void {
    this.rows.set(FIRST);
  }

  protected fold(button: HTMLElement): void {
    this.rows.set(this.isOpen() ? FIRST : this.members().length);
    // Many rows may have gone above it.
    if (!this.isOpen()) afterNextRender(() => button.scrollIntoView({ block: 'nearest' }), { injector: this.injector });
  }
}
