// Whether a phone host can be controlled at the moment, as it last said. A computer never says.

export function showControlUnavailableBanner(lastAvailable: boolean | null | undefined): boolean {
  return lastAvailable === false;
}
