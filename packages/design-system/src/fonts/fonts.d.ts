/** A font file as the bundler imports it: an asset number on a phone, an address in a browser. */
declare module '*.ttf' {
  const asset: number | string | { uri: string };
  export default asset;
}
