// What the app itself says to the assistant. The service reads these words: they are French in every
// language, and exact to the blank.
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';

const OBSERVATION_CUT = 20_000;
const STREAM_CUT = 9000;
const LATE_SCRIPT_CUT = 500;

const cut = (text: string, length: number) =>
  text.length > length ? `${text.slice(0, length)}\n… (tronqué)` : text;

export function observationMessage(tool: string, text: string): string {
  return `OBSERVATION (${tool}) :\n${cut(text, OBSERVATION_CUT)}`;
}

export function failureObservation(tool: string, message: string): string {
  return observationMessage(tool, `ERREUR : ${message}`);
}

export function runApprovedScriptObservation(result: RemoteCommandResult): string {
  const stream = (text: string) => cut(text, STREAM_CUT) || '(vide)';
  return observationMessage(
    'run_script',
    `exit=${result.exit}\nstdout:\n${stream(result.stdout)}\nstderr:\n${stream(result.stderr)}`,
  );
}

export function runScriptErrorObservation(message: string): string {
  return failureObservation('run_script', message);
}

export function runScriptUnansweredObservation(reason: string): string {
  return observationMessage(
    'run_script',
    `SANS RÉPONSE : ${reason} Ce script n'a pas échoué : il a pu s'exécuter, ou s'exécute peut-être encore. Vérifie son effet sur l'appareil avant de le proposer à nouveau.`,
  );
}

/** Of one that was taken for unanswered. */
export function runScriptLateObservation(script: string, observation: string): string {
  const which = `\nRéponse tardive de : ${cut(script, LATE_SCRIPT_CUT)}\n`;
  return observation.replace('\n', () => which);
}

export function runScriptRefusedObservation(): string {
  return observationMessage(
    'run_script',
    "Le technicien a REFUSÉ l'exécution de ce script. Propose une autre piste ou conclus sans exécuter ce script.",
  );
}
