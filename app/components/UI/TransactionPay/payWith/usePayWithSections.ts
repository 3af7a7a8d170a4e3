import { useRef } from 'react';
import { shallowEqual } from 'react-redux';
import { openTable } from '~/util/tables';
import type { PayWithSectionConfig } from './types';
import { usePayWithCryptoSection } from './usePayWithCryptoSection';

const table = openTable('pay', 'sections', { crypto: () => usePayWithCryptoSection });

export function usePayWithSections(): { sections: PayWithSectionConfig[] } {
  const sections = table
    .lines()
    .map(([, readSection]) => readSection())
    .filter((section) => section !== null)
    .map(keepFirstChoice());
  const kept = useRef(sections);
  if (!shallowEqual(kept.current, sections)) kept.current = sections;
  return { sections: kept.current };
}

/** Only one row may be selected. A feature's own choice takes precedence over the tokens, because it comes first. */
function keepFirstChoice() {
  let hasChoice = false;
  return (section: PayWithSectionConfig): PayWithSectionConfig => {
    const isLater = hasChoice;
    hasChoice ||= section.rows.some(({ isSelected }) => isSelected);
    if (!isLater) return section;
    return { ...section, rows: section.rows.map((row) => (row.isSelected ? { ...row, isSelected: false } : row)) };
  };
}
