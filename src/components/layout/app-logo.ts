/*
 * Shows one of two image files that share the prefix in `editionPictures`; the browser picks
 * between them by the colour scheme, with no code running here. The settings in `AppConfig` are
 * read once when the component is created, so nothing changes afterwards.
 */
import { Component } from '@angular/core';
import { AppConfig, editionPictures } from '../../editions/app-config';

/** The edition's logo as its community knows it, with a lighter twin on dark ground; test builds are marked. */
@Component({
  selector: 'app-logo',
  template: `
    <picture>
      <source [srcset]="pictures + 'header-logo-dark.png'" media="(prefers-color-scheme: dark)" />
      <img [src]="pictures + 'header-logo.png'" [alt]="name" [class.narrow]="width" [style.width.px]="width" />
    </picture>
    @if (isTestBuild) {
      <sup>BETA</sup>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    /* On the narrowest phones it gets smaller, not cut. */
    img {
      display: block;
      height: 28px;
      object-fit: contain;
      object-position: left;
    }
    .narrow {
      height: auto;
    }
    sup {
      align-self: start;
      margin-inline-start: 4px;
      color: var(--accent);
      font: 600 10px / 12px var(--font);
    }
  `,
})
export class AppLogo {
  protected readonly name = AppConfig.appName;
  protected readonly pictures = editionPictures;
  /**
   * Without a width the picture stays 28px high. With one, `narrow` frees the height to follow the
   * picture's proportions.
   */
  protected readonly width = AppConfig.logoWidth;
  protected readonly isTestBuild = AppConfig.releaseType === 'T';
}
