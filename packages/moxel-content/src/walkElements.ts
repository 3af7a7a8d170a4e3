import { getElementChildren, type MoxelElement } from '@nembra/moxel-sdk';
import { isObject } from '@nembra/primitives';

/** Visits a tree depth first, and stops with the first result that the callback returns. */
export function walkElements<Result>(
  node: MoxelElement | readonly MoxelElement[],
  callback: (element: MoxelElement, depth: number) => Result | undefined,
  depth = 0,
): Result | undefined {
  if (isList(node)) {
    for (const entry of node) {
      const result = walkElements(entry, callback, depth);
      if (result !== undefined) return result;
    }
    return undefined;
  }
  const result = callback(node, depth);
  if (result !== undefined) return result;
  if (!isObject(node.props) || node.props.children === undefined) return undefined;
  return walkElements(
    getElementChildren(node).filter((child) => typeof child === 'object'),
    callback,
    depth + 1,
  );
}

function isList(node: MoxelElement | readonly MoxelElement[]): node is readonly MoxelElement[] {
  return Array.isArray(node);
}
