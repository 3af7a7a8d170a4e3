import { Bold, Italic, Link, type MoxelElement } from '@nembra/moxel-sdk';
import { lexer, type Token, type Tokens, walkTokens } from 'marked';

type TextChild = string | MoxelElement;

/** Parses Markdown into paragraphs with bold and italic text and links. Everything else is left out. */
export function getTextChildren(text: string): TextChild[] {
  const children: TextChild[] = [];
  walkTokens(lexer(text, { gfm: false }), (token) => {
    if (token.type !== 'paragraph') return;
    if (children.length > 0) children.push('\n\n');
    children.push(...toChildren((token as Tokens.Paragraph).tokens));
  });
  return children;
}

function toChildren(tokens: Token[] = []): TextChild[] {
  return tokens.flatMap((token): TextChild[] => {
    switch (token.type) {
      case 'link':
        return [Link({ href: token.href, children: token.text })];
      case 'text':
        return token.text ? [token.text] : [];
      // Without this case, "1\.5" would become "15".
      case 'escape':
        return [token.text];
      case 'strong':
        return [Bold({ children: toChildren(token.tokens) })];
      case 'em':
        return [Italic({ children: toChildren(token.tokens) })];
      default:
        return [];
    }
  });
}
