import type { MoxelElement } from './elements';

const MAX_LIST_DEPTH = 8;

/** An element's children as one flat list in their order, without what is not drawn. */
export function getElementChildren(element: MoxelElement): (MoxelElement | string)[] {
  return flattenNodes(element.props.children) as (MoxelElement | string)[];
}

/** A list that is nested too deeply stays one: it is no element, so the check refuses it. */
export function flattenNodes(nodes: unknown, depth = 0): unknown[] {
  if (nodes === undefined || nodes === null || typeof nodes === 'boolean') return [];
  if (!Array.isArray(nodes) || depth > MAX_LIST_DEPTH) return [nodes];
  return nodes.flatMap((node) => flattenNodes(node, depth + 1));
}
