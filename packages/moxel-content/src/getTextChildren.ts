import { Bold, Italic, Link, type MoxelElement } from '@nembra/moxel-sdk';
import { lexer, type Token, type Tokens, walkTokens } from 'marked';

type TextChild = string | MoxelElement;

/** Reads Markdown: its paragraphs, with what is bold, italic or a link. All else is left out. */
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
      // Without it "1\.5" would read 15.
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
