export default {
  unknown: 'Unknown token',
  stock: 'Stock',
  thousand_abbreviation: 'K',
  million_abbreviation: 'M',
  billion_abbreviation: 'B',
  trillion_abbreviation: 'T',
} as const;
