import type { ComponentType, ReactNode } from 'react';
import type { OpenTable } from './index';

export type ProviderComponent = ComponentType<{ children: ReactNode }>;

/** The lines of a table around what it holds, the first one outermost. */
export function Providers({ table, children }: { table: OpenTable<ProviderComponent>; children: ReactNode }) {
  return table.lines().reduceRight((inner, [name, Outer]) => <Outer key={name}>{inner}</Outer>, children);
}
