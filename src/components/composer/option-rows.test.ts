import { retypeRow, rowsOf } from './option-rows';

const texts = (rows: { text: string }[]) => rows.map(row => row.text);

it('begins with two fields and always offers one more than there are options', () => {
  expect(texts(rowsOf([]))).toEqual(['', '']);
  expect(texts(rowsOf(['A', 'B', 'C']))).toEqual(['A', 'B', 'C', '']);
});

it.each([
  { name: 'typing into the last field adds one', options: ['A'], field: 1, text: 'B', after: ['A', 'B', ''] },
  {
    name: 'an emptied field goes, later ones move up',
    options: ['A', 'B', 'C'],
    field: 0,
    text: '',
    after: ['B', 'C', ''],
  },
  { name: 'two fields remain', options: ['A'], field: 0, text: '', after: ['', ''] },
  { name: 'an option typed below an empty field moves up', options: [], field: 1, text: 'A', after: ['A', ''] },
])('$name', ({ options, field, text, after }) => {
  const rows = rowsOf(options);
  expect(texts(retypeRow(rows, rows[field].key, text))).toEqual(after);
});

it('keeps the field in which the member types, wherever it moves', () => {
  const rows = rowsOf(['A', 'B', 'C']);
  const after = retypeRow(rows, rows[0].key, '');
  expect(after.map(row => row.key)).toEqual(rows.slice(1).map(row => row.key));
  expect(rowsOf(['B', 'C'], after)).toEqual(after);
});
