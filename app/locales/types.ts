import type { en } from './en';

export type Texts = { readonly [name: string]: string | Texts };

/** The English texts, section by section. */
export type English = { [Section in keyof typeof en]: ReturnType<(typeof en)[Section]> };

type Translated<Tree> = { readonly [Name in keyof Tree]?: Tree[Name] extends string ? string : Translated<Tree[Name]> };

/** A translation, with the same sections as the English texts. Missing texts are shown in English. */
export type Translation = Translated<English>;
