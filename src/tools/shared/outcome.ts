// What became of something that was asked of the remote device or of the service.
import { ApiError } from '#/api/ApiError';

export type Outcome<Result> =
  { result: Result; error?: undefined } | { result?: undefined; error: string };

export async function outcomeOf<Result>(task: () => Promise<Result>): Promise<Outcome<Result>> {
  try {
    return { result: await task() };
  } catch (failure) {
    return { error: failureText(failure) };
  }
}

function failureText(failure: unknown): string {
  // The message of a refusal is its whole body; the detail is the sentence in it.
  if (failure instanceof ApiError) return failure.detail || failure.message;
  return (failure instanceof Error && failure.message) || String(failure);
}
