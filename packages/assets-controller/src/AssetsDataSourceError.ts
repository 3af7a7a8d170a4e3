/** None of the requested assets could be read. */
export class AssetsDataSourceError extends Error {
  override readonly name = 'AssetsDataSourceError';
  readonly failedSources: string[];
  readonly errorCount: number;
  readonly chainCount: number;

  constructor({
    failedSources,
    errorCount,
    chainCount,
  }: { failedSources: string[]; errorCount: number; chainCount: number }) {
    // Two sources "A" and "B" with an `errorCount` of 2 end the message in "failures (2): A,B";
    // `chainCount` stays out of the text and is readable only as a field.
    super(`Assets data source middleware failures (${errorCount}): ${failedSources.join(',')}`);
    this.failedSources = failedSources;
    this.errorCount = errorCount;
    this.chainCount = chainCount;
  }
}
