import { useRef } from 'react';
import { shallowEqual } from 'react-redux';
import { openTable } from '~/util/tables';
import type { PayWithSectionConfig } from './types';
import { usePayWithCryptoSection } from './usePayWithCryptoSection';

const table = openTable('pay', 'sections', { crypto: () => usePayWithCryptoSection });

/** The sections of the pay-with sheet that apply, in their order. */
export function usePayWithSections(): { sections: PayWithSectionConfig[] } {
  const sections = table
    .lines()
    .map(([, readSection]) => readSection())
    .filter((section) => section !== null);
  const kept = useRef(sections);
  if (!shallowEqual(kept.current, sections)) kept.current = sections;
  return { sections: kept.current };
}
