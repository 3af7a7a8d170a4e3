/** What a bundler makes of a font file: its number on a phone, its address in a browser. */
declare module '*.ttf' {
  const asset: number | string | { uri: string };
  export default asset;
}
