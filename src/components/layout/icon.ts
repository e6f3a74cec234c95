import { Directive, ElementRef, inject, Input } from '@angular/core';

const drawings = new Map<string, DocumentFragment>();

/**
 * An icon from `ionicons/icons` or `./icons`, as large as the letters beside it. A screen has dozens of them: each is drawn in
 * one go, where Ionic's own element takes three rounds of rendering.
 */
@Directive({ selector: 'app-icon' })
export class Icon {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @Input({ required: true }) set icon(icon: string) {
    this.host.replaceChildren(drawingOf(icon).cloneNode(true));
  }
}

function drawingOf(icon: string): DocumentFragment {
  let drawing = drawings.get(icon);
  if (!drawing) {
    const template = document.createElement('template');
    template.innerHTML = icon.slice(icon.indexOf(',') + 1);
    drawings.set(icon, (drawing = template.content));
  }
  return drawing;
}
