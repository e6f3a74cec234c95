import { expect, it } from 'vitest';
import { firstLink, isdomainName } from './links.ts';
import { webAddress } from './web-address.ts';

it.each([
  ['see (http://a.bc, x', 'http://a.bc'],
  ['x,http://a.bc', 'http://a.bc'],
  ['http://localhost or https://www.a.bc:8080/d?e=f#g', 'https://www.a.bc:8080/d?e=f#g'],
  ['https://ann:secret@a.bc', 'https://ann:secret@a.bc'],
  ['https://काम.भारत/x', 'https://काम.भारत/x'],
  ['http://8.8.8.8/x', 'http://8.8.8.8/x'],
  ['see http://a.bc\nand more', 'http://a.bc'],
  ['Https://a.bc', 'Https://a.bc'],
  ['(http://a.bc)', null],
  ['http://localhost', null],
  ['http://192.168.0.1', null],
  ['http://172.20.0.1', null],
  ['http://127.0.0.1:8080/x', null],
  ['http://1.2.3.999', null],
  ['http://-a.bc', null],
  ['http://a.b', null],
  ['www.a.bc', null],
  ['', null],
])('the first link of %j is %j', (text, link) => {
  expect(firstLink(text)).toBe(link);
});

it('gives up quickly on an endless address', () => {
  const start = performance.now();
  expect(firstLink('http://' + 'a.'.repeat(20_000) + '!')).toBeNull();
  expect(firstLink('http://' + 'a-'.repeat(20_000) + '!')).toBeNull();
  expect(firstLink('http://' + 'a@'.repeat(20_000) + '!')).toBeNull();
  expect(performance.now() - start).toBeLessThan(1000);
});

it.each([
  ['https://www.example.org/news/1', 'example.org'],
  ['http://example.org', 'example.org'],
  ['http://bank.example@evil.example/login', 'evil.example'],
  ['http://evil.example\\@bank.example/login', 'evil.example'],
  ['example.org', ''],
  [undefined, ''],
])('the site of %j is "%s"', (source, site) => {
  expect(isdomainName(source)).toBe(site);
});

it.each([
  ['https://a.bc/d?e=f', 'https://a.bc/d?e=f'],
  ['HTTP://a.bc', 'HTTP://a.bc'],
  ['www.a.bc', 'http://www.a.bc'],
  [' https://a.bc and more', 'https://a.bc'],
  ['http://localhost:8100/x', 'http://localhost:8100/x'],
  ['javascript:alert(1)', null],
  ['java\nscript:alert(1)', null],
  ['JavaScript://www.a.bc/%0aalert(1)', null],
  ['data:text/html,<script>alert(1)</script>', null],
  ['file:///etc/passwd', null],
  ['intent://x#Intent;end', null],
  ['//a.bc', null],
  ['/files/1', null],
  ['http://', null],
  ['', null],
  [undefined, null],
])('%j opens as %j', (text, address) => {
  expect(webAddress(text)).toBe(address);
});
