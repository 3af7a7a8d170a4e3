/** Silent: what the services tell is for a build that puts its own in its place. */
export class Logger {
  enabled: boolean;

  constructor(enabled = false) {
    this.enabled = enabled;
  }

  log(_message: string): void {}

  setVerbose(enabled: boolean): void {
    this.enabled = enabled;
  }
}
