import { Pipe, type PipeTransform } from '@angular/core';

const units = [
  ['Q', 1e15],
  ['T', 1e12],
  ['B', 1e9],
  ['M', 1e6],
  ['K', 1e3],
] as const;

/** 1234 as "1.2K"; nothing for zero, so that only the label beside the count shows. */
@Pipe({ name: 'shortNumber' })
export class ShortNumberPipe implements PipeTransform {
  transform(value: number | string | null | undefined): string {
    const number = Number(value ?? 0);
    if (!number || !Number.isFinite(number)) return '';

    const sign = number < 0 ? '-' : '';
    const size = Math.abs(number);
    for (const [letter, unit] of units) {
      const rounded = Math.round((size / unit) * 10) / 10;
      if (rounded >= 1) return sign + rounded + letter;
    }
    return sign + size;
  }
}
