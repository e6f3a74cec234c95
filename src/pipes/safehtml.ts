import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import DOMPurify from 'dompurify';

/**
 * Renders the markup of a label: line breaks, links and colours stay, whatever could run goes.
 * Texts that members write are bound as text and never come here.
 */
@Pipe({ name: 'safehtml' })
export class SafeHtmlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(markup: string | null | undefined): SafeHtml {
    const clean = DOMPurify.sanitize(markup ?? '', { ADD_ATTR: ['target'], FORBID_TAGS: ['style'] });
    return this.sanitizer.bypassSecurityTrustHtml(clean);
  }
}
