/*
 * Checks number shortening by calling the pipe directly, and markup cleaning by rendering it
 * through a small host component and reading back the resulting HTML.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { describe, expect, it } from 'vitest';
import { SafeHtmlPipe } from './safehtml';
import { ShortNumberPipe } from './short-number';

describe('shortNumber', () => {
  // Units change where rounding would reach the next one: 949 stays, 950 is already 1K, and
  // 999,999 becomes 1M, not 1000K. Past Q there is no further unit, so 1e18 gives 1000Q.
  it.each([
    [0, ''],
    [null, ''],
    [undefined, ''],
    ['many', ''],
    [0.5, '0.5'],
    [949, '949'],
    [950, '1K'],
    [1000, '1K'],
    [1049, '1K'],
    [1050, '1.1K'],
    ['1234', '1.2K'],
    [12_345, '12.3K'],
    [123_456, '123.5K'],
    [949_999, '950K'],
    [999_999, '1M'],
    [1_250_000, '1.3M'],
    [-949, '-949'],
    [-1500, '-1.5K'],
    [1e15, '1Q'],
    [1e18, '1000Q'],
  ])('%s shows as "%s"', (value, text) => {
    expect(new ShortNumberPipe().transform(value)).toBe(text);
  });
});

@Component({ selector: 'app-label', imports: [SafeHtmlPipe], template: '<p [innerHTML]="text() | safehtml"></p>' })
class Label {
  readonly text = input<string | null>(null);
}

describe('safehtml', () => {
  // The binding is applied only once the fixture is stable, so the HTML is read after that.
  async function shown(text: string | null): Promise<string> {
    const fixture = TestBed.createComponent(Label);
    fixture.componentRef.setInput('text', text);
    await fixture.whenStable();
    return fixture.nativeElement.querySelector('p').innerHTML;
  }

  // Compared as exact strings, so each row must be written just as the browser serialises it.
  it.each([
    'one<br>two',
    '<p>a <b>bold</b> word</p>',
    '<span style="color: #65A0E6">@Ann</span>',
    '<a href="https://a.bc" target="_blank" rel="noopener">a.bc</a>',
  ])('keeps %s', async markup => {
    expect(await shown(markup)).toBe(markup);
  });

  // Some elements vanish with their content, others lose only the attribute that could run.
  // `&#10;` is a line break inside the scheme, which browsers skip.
  it.each([
    ['a<script>alert(1)</script>b', 'ab'],
    ['a<style>p { display: none }</style>b', 'ab'],
    ['a<iframe src="https://a.bc"></iframe><object data="x"></object><embed src="x">b', 'ab'],
    ['<img src="x" onerror="alert(1)">', '<img src="x">'],
    ['<a href="javascript:alert(1)">a</a>', '<a>a</a>'],
    ['<a href="java&#10;script:alert(1)">a</a>', '<a>a</a>'],
    [null, ''],
  ])('shows %s as "%s"', async (markup, left) => {
    expect(await shown(markup)).toBe(left);
  });
});
