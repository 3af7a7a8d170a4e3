import type { ComponentType, ReactNode } from 'react';
import type { OpenTable } from './index';

export type ProviderComponent = ComponentType<{ children: ReactNode }>;

/** Wraps its children in the table's provider components; the first entry is the outermost. */
export function Providers({ table, children }: { table: OpenTable<ProviderComponent>; children: ReactNode }) {
  return table.lines().reduceRight((inner, [name, Outer]) => <Outer key={name}>{inner}</Outer>, children);
}
