import type { MoxelElement } from './elements';

const MAX_LIST_DEPTH = 8;

/** An element's children as a flat list, without those that are not drawn. */
export function getElementChildren(element: MoxelElement): (MoxelElement | string)[] {
  return flattenNodes(element.props.children) as (MoxelElement | string)[];
}

/** An array that is nested too deeply is returned as it is, and then refused as an invalid element. */
export function flattenNodes(nodes: unknown, depth = 0): unknown[] {
  if (nodes === undefined || nodes === null || typeof nodes === 'boolean') return [];
  if (!Array.isArray(nodes) || depth > MAX_LIST_DEPTH) return [nodes];
  return nodes.flatMap((node) => flattenNodes(node, depth + 1));
}
