import { ChangeDetectorRef, Component, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { createOutline } from 'ionicons/icons';
import { Icon } from '../../components/layout/icon';
import { controlNames } from '../../providers/control-names';

/** A text that a pencil turns into the field for it, which is the component's content. */
@Component({
  selector: 'opened-line',
  imports: [Icon],
  template: `
    @if (isOpen()) {
      <ng-content />
    } @else {
      <span dir="auto">{{ text() }}</span>
      <button type="button" class="icon-button" [attr.aria-label]="names().edit + ': ' + label()" (click)="open()">
        <app-icon [icon]="createOutline" aria-hidden="true" />
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      min-height: 52px;
      border-bottom: 1px solid var(--line);
      font: var(--type-body);
    }
    span {
      flex: 1;
      min-width: 0;
      padding-block: 4px;
      overflow-wrap: anywhere;
    }
    .icon-button {
      margin-inline-end: -12px;
      color: var(--accent);
      font-size: 20px;
    }
  `,
})
export class OpenedLine {
  readonly text = input.required<string>();
  readonly label = input.required<string | undefined>();
  /** A field from the start: there is nothing yet that a pencil could change, or the member has changed it already. */
  readonly isField = input(false);

  protected readonly names = controlNames();
  protected readonly createOutline = createOutline;
  private readonly changes = inject(ChangeDetectorRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** A field stays one, also when it is emptied or filled. */
  readonly isOpen = linkedSignal<boolean, boolean>({
    source: this.isField,
    computation: (isField, former) => isField || !!former?.value,
  });

  protected open(): void {
    this.isOpen.set(true);
    // Drawn within the tap: iPhones open their keyboard for no other field.
    this.changes.detectChanges();
    this.host.querySelector('input')?.focus();
  }
}
