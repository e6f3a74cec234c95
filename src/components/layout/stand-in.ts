import { Directive, ElementRef, inject, input } from '@angular/core';

/** Takes the place of a picture that fails to load: `<img [src]="…" standIn="assets/images/person.svg" />`. */
@Directive({ selector: 'img[standIn]', host: { '(error)': 'show()' } })
export class StandIn {
  readonly standIn = input.required<string>();
  private readonly picture = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;

  protected show(): void {
    // Without a connection the stand-in fails too; set again, it would fail for ever.
    if (this.picture.getAttribute('src') !== this.standIn()) this.picture.src = this.standIn();
  }
}
