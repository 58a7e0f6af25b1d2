// Whose session is this? One signal stands for whoever is signed in now, an account or a station's
// technician, or for the time in which nobody is. A token that is renewed keeps it. Whatever belongs
// to that person takes the signal before it waits, and has no more say once it is aborted.
let life = new AbortController();

export function accountLife(): AbortSignal {
  return life.signal;
}

/** For the REST client's token slot alone. */
export function endAccountLife(): void {
  const ended = life;
  life = new AbortController();
  ended.abort();
}
