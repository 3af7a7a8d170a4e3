import type { MoxelNode } from '@nembra/moxel-sdk';

/** Writes the tree as indented markup, for debugging. */
export function serialiseElements(node: MoxelNode, indent = 0): string {
  if (isList(node)) return node.map((entry) => serialiseElements(entry, indent)).join('');
  const indentation = '  '.repeat(indent);
  if (typeof node === 'string') return `${indentation}${node}\n`;
  if (!node || typeof node === 'boolean') return '';

  const { children, ...props } = node.props;
  const start = `${indentation}<${node.type}${serialiseProps(props)}`;
  const end = indent === 0 ? '' : '\n';
  if (children === undefined) return `${start} />${end}`;
  return `${start}>\n${serialiseElements(children, indent + 1)}${indentation}</${node.type}>${end}`;
}

function serialiseProps(props: object): string {
  return Object.entries(props)
    .filter(([, value]) => value !== undefined)
    .map(
      ([name, value]) => ` ${name}=${typeof value === 'string' ? JSON.stringify(value) : `{${JSON.stringify(value)}}`}`,
    )
    .join('');
}

function isList(node: MoxelNode): node is readonly MoxelNode[] {
  return Array.isArray(node);
}
