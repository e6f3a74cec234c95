/**
 * Draws every `ion-icon`, Ionic's own included. A screen has dozens of them, and Ionic's element goes through three rounds
 * of rendering for each; this one is done when it is made. It is loaded before the app (angular.json), as the first to take
 * the name keeps it.
 */
const drawings = new Map<string, DocumentFragment>();

const look = new CSSStyleSheet();
look.replaceSync(`
  :host { display: inline-block; width: 1em; height: 1em; contain: layout style; fill: currentColor; box-sizing: content-box !important; }
  :host([size=small]) { font-size: 1.125rem !important; }
  :host([size=large]) { font-size: 2rem !important; }
  svg { display: block; width: 100%; height: 100%; }
  .ionicon { stroke: currentColor; }
  .ionicon-fill-none { fill: none; }
  .ionicon-stroke-width { stroke-width: var(--ionicon-stroke-width, 32px); }
`);

class IconElement extends HTMLElement {
  private readonly root = this.attachShadow({ mode: 'open' });

  constructor() {
    super();
    this.root.adoptedStyleSheets = [look];
  }

  /** A drawing as data, as `ionicons/icons` has them. */
  set icon(data: string | undefined) {
    this.draw(data?.slice(data.indexOf(',') + 1) ?? '');
  }

  /** The address of a drawing that the app brings along. */
  set src(address: string) {
    fetch(address)
      .then(answer => answer.text())
      .then(svg => this.draw(svg))
      .catch(() => undefined);
  }

  private draw(svg: string): void {
    let drawing = drawings.get(svg);
    if (!drawing) {
      const template = document.createElement('template');
      template.innerHTML = svg;
      drawings.set(svg, (drawing = template.content));
    }
    this.root.replaceChildren(drawing.cloneNode(true));
  }
}

if (!customElements.get('ion-icon')) customElements.define('ion-icon', IconElement);
