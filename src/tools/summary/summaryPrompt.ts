// What the summary service is told of a session. It reads these headings and labels: they are French
// in every language, and only the first line says in which one to write.
import type { CopilotThreadItem } from '../assistant/Copilot';
import type { ProcMgrAction } from '../processes/ProcessManager';
import type { ScriptExecution } from '../scripts/useScriptRun';
import { redactSecrets } from './redactSecrets';

export type SessionDigest = {
  machineId: string;
  durationSeconds: number;
  startedAt: string;
  chatMessages: readonly { from: 'me' | 'remote'; text: string; ts: number }[];
  copilotThread: readonly CopilotThreadItem[];
  transferredFiles: readonly string[];
  procMgrActions: readonly ProcMgrAction[];
  scriptsExecuted: readonly ScriptExecution[];
  uiLanguage: string;
};

const SUMMARY_PROMPT_CAP = 6000;
/** A line that ends before this is no place to cut: too much would go. */
const CUT_FLOOR = 3000;
const CHAT_LINE = 200;
/** Others wrote much of what a line tells. In one line it can't pass for a heading or a deed. */
const LINE_ENDS = /[\n\v\f\r\x85\u2028\u2029]/g;
const LISTED_DEEDS = 30;
const LISTED_FILES = 20;
const ENDING = {
  true: 'succès',
  false: 'échec',
  null: 'sans réponse, résultat inconnu',
  undefined: 'encore en cours',
};

type Talk = { chat: string[]; copilot: { line: string; kind: CopilotThreadItem['kind'] }[] };

export function buildSummaryPrompt(digest: SessionDigest): string {
  const chat = digest.chatMessages.map(
    ({ from, text }) =>
      `${from === 'me' ? 'Technicien' : 'Hôte'} : ${truncate(redactSecrets(text), CHAT_LINE)}`,
  );
  const copilot = digest.copilotThread.flatMap((item) => {
    const line = lineOf(item);
    return line === undefined ? [] : { line, kind: item.kind };
  });
  const whole = write(digest, { chat, copilot });
  const excess = whole.length - SUMMARY_PROMPT_CAP;
  return excess > 0 ? capped(write(digest, shortened({ chat, copilot }, excess))) : whole;
}

/** What was done is what a summary is for. The oldest of what was only looked at gives way first, then
 * the newest of the chat, and at last the oldest of what was asked and concluded. */
function shortened({ chat, copilot }: Talk, excess: number): Talk {
  let tooMuch = excess;
  const givesWay = (line: string) => {
    if (tooMuch <= 0) return false;
    tooMuch -= line.length + 1;
    return true;
  };
  const unseen = copilot.filter(({ line, kind }) => kind !== 'tool' || !givesWay(line));
  const heard = [...chat].reverse().filter((line) => !givesWay(line));
  const kept = unseen.filter(({ line, kind }) => kind === 'approval' || !givesWay(line));
  return { chat: heard.reverse(), copilot: kept };
}

function write(digest: SessionDigest, { chat, copilot }: Talk): string {
  const actions = digest.procMgrActions.map(
    ({ ts, action, target }) => `- [${timeOfDay(ts)}] ${action} : ${target}`,
  );
  const scripts = digest.scriptsExecuted.map(
    ({ ts, name, success }) => `- [${timeOfDay(ts)}] ${name} (${ENDING[`${success}`]})`,
  );
  const files = [...new Set(digest.transferredFiles)].map((name) => `- ${name}`);
  const lines = [
    `Rédige le rapport dans la langue dont le code BCP-47 est : "${digest.uiLanguage}".`,
    '',
    ...block('SESSION', [
      `Machine : ${digest.machineId}`,
      `Début : ${digest.startedAt}`,
      `Durée : ${formatDuration(digest.durationSeconds)}`,
    ]),
    ...block('CHAT EN SESSION', chat),
    ...block(
      'DIAGNOSTIC IA (COPILOTE)',
      copilot.map(({ line }) => line),
    ),
    ...block('ACTIONS PROCESSUS / SERVICES', first(LISTED_DEEDS, actions)),
    ...block('SCRIPTS BIBLIOTHÈQUE EXÉCUTÉS', first(LISTED_DEEDS, scripts)),
    ...block('FICHIERS TRANSFÉRÉS', first(LISTED_FILES, files)),
  ];
  return lines.join('\n');
}

const timeOfDay = (ts: number) => new Date(ts).toLocaleTimeString();

function block(heading: string, lines: string[]): string[] {
  if (lines.length === 0) return [];
  return [`## ${heading}`, ...lines.map((line) => line.replace(LINE_ENDS, ' ')), ''];
}

function first(count: number, lines: string[]): string[] {
  const more = lines.length - count;
  return more > 0 ? [...lines.slice(0, count), `(+ ${more} autres)`] : lines;
}

function truncate(text: string, length: number): string {
  return text.length > length ? `${text.slice(0, length - 3)}...` : text;
}

/** Of a prompt that is too long, or from which something has given way. */
function capped(prompt: string): string {
  const lineEnd = prompt.lastIndexOf('\n', SUMMARY_PROMPT_CAP);
  const kept = prompt.slice(0, lineEnd > CUT_FLOOR ? lineEnd : SUMMARY_PROMPT_CAP);
  return `${kept}\n[... contenu tronqué pour respecter la limite de longueur ...]`;
}

function formatDuration(seconds: number): string {
  if (seconds <= 0) return 'durée inconnue';
  const parts = { h: seconds / 3600, m: (seconds / 60) % 60, s: seconds % 60 };
  const written = Object.entries(parts).filter(([, count]) => count >= 1);
  return written.map(([unit, count]) => `${Math.floor(count)}${unit}`).join(' ') || '0s';
}

function lineOf(item: CopilotThreadItem): string | undefined {
  if (item.kind === 'user') return `Question technicien : ${truncate(item.text, 300)}`;
  if (item.kind === 'final') return `Diagnostic IA : ${truncate(item.text, 600)}`;
  if (item.kind === 'tool') {
    if (item.status === 'error')
      return `Outil (${item.tool}) — erreur : ${truncate(item.error, 200)}`;
    if (item.status !== 'done' || item.observation === '') return undefined;
    return `Outil exécuté (${item.tool}) — observation : ${truncate(item.observation, 300)}`;
  }
  if (item.kind !== 'approval') return undefined;
  const reason = `— raison : ${truncate(item.why, 200)}`;
  if (item.status === 'done') return `Script approuvé et exécuté (${item.shell}) ${reason}`;
  if (item.status === 'refused') return `Script refusé par le technicien ${reason}`;
  if (item.status === 'error') return `Script approuvé mais en échec d'exécution ${reason}`;
  if (item.status === 'unknown')
    return `Script approuvé, résultat inconnu faute de réponse ${reason}`;
  if (item.status === 'running') return `Script approuvé, encore en cours d'exécution ${reason}`;
  return undefined;
}
