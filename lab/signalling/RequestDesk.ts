// Where viewers ask for a session and hosts answer: checks what a request claims, may have it wait
// for an administrator, and puts what each side sends into the words that the other side reads.
import { asBoolean, asObject, asText, type JsonObject } from '../../src/common/json.ts';
import type { Identify, Identity } from '../identity.ts';
import type { Connection, Directory } from './Directory.ts';
import { OpenQuestions } from './OpenQuestions.ts';
import { accountOf, isViewerId } from './registrationRules.ts';

interface Request {
  requestId: string;
  viewerId: string;
  /** The client ID of the host. What the wire calls `hostId` is the account, or the viewer. */
  deviceId: string;
  accountId: string | null;
  fields: JsonObject;
  /** waiting for its host to start, or for an administrator → with the host → answered */
  stage: 'starting' | 'delivered' | 'answered' | 'accepted';
  /** What the viewer's side found out about its addresses before the host could hear it. */
  candidates: unknown[];
  takeFreshOffer?: (sdp: string) => void;
}

const FRESH_OFFER_WAIT_MS = 2000;

/** Hears of the sessions that hosts accept, and of their ends. */
export interface SessionWitness {
  began(viewerId: string, deviceId: string, viewer: Identity | undefined): void;
  ended(viewerId: string, deviceId: string, reason: string | null): void;
}

export interface RequestDeskOptions {
  witness?: SessionWitness;
  identify: Identify;
  /** The organisation whose branding a host's prompt may show for this account. */
  organisationOf?: (accountId: string) => string | null;
  /** Starts a device that counts as online without a line; gives nothing for any other. */
  bringUp?: (clientId: string) => Promise<unknown> | undefined;
}

export class RequestDesk {
  /** Changes what hosts answer on its way, as somebody in between would. */
  tamper: (sdp: string) => string = (sdp) => sdp;
  readonly #directory: Directory;
  readonly #options: RequestDeskOptions;
  /** The latest of each viewer for each host that no administrator holds. */
  readonly #requests = new Map<string, Request>();
  /** A viewer that asks again puts a second question to the administrator. */
  readonly #held = new Set<Request>();
  readonly #questions = new OpenQuestions();
  #approvalNeeded = false;
  #count = 0;

  constructor(directory: Directory, options: RequestDeskOptions) {
    this.#directory = directory;
    this.#options = options;
  }

  // What a test holds in its hands.

  needApproval(needed: boolean): void {
    this.#approvalNeeded = needed;
  }

  /** Which viewers the administrator is asked about, the oldest question first. */
  get questions(): string[] {
    return [...this.#held].map(({ viewerId }) => viewerId);
  }

  /** Answers the oldest question. A viewer whose line is down hears of it when it is back. */
  async approve(): Promise<void> {
    const [request] = this.#held;
    if (request) await this.#approve(request);
  }

  async reject(reason?: string): Promise<void> {
    const [request] = this.#held;
    if (!request) return;
    const { requestId, viewerId } = request;
    await this.#directory.untilOnline(viewerId);
    if (!this.#held.delete(request)) return;
    this.#tellViewer(request, 'connection:rejected-by-admin', { requestId, reason });
  }

  // What viewers send.

  request(viewer: Connection, payload: unknown): void {
    const fields = asObject(payload) ?? {};
    const viewerId = viewer.clientId;
    const deviceId = asText(fields.clientId);
    if (viewerId === null || deviceId === undefined) {
      viewer.tell('connection:error', { code: 'not_registered', error: 'Register first.' });
      return;
    }
    this.#count += 1;
    const request: Request = {
      requestId: `request-${this.#count}`,
      viewerId,
      deviceId,
      accountId: accountOf(viewer.identity),
      fields,
      stage: 'starting',
      candidates: [],
    };
    this.#requests.set(key(viewerId, deviceId), request);
    this.#admit(request);
  }

  freshOffer(viewer: Connection, payload: unknown): void {
    const fields = asObject(payload);
    const sdp = asText(fields?.sdp);
    const request = [...this.#held].find(
      ({ requestId, viewerId }) => requestId === fields?.requestId && viewerId === viewer.clientId,
    );
    if (request && sdp !== undefined) request.takeFreshOffer?.(sdp);
  }

  /** An offer that restarts a session's transport. */
  offer(viewer: Connection, payload: unknown): void {
    const fields = asObject(payload);
    const deviceId = asText(fields?.clientId);
    const request = this.#between(viewer.clientId, deviceId);
    if (this.#isAbsent(viewer, deviceId) || !request) return;
    this.#directory.find(request.deviceId)?.tell('sdp:offer', {
      viewerId: request.viewerId,
      hostId: request.accountId,
      sdp: fields?.sdp,
    });
  }

  // What hosts send.

  answer(host: Connection, payload: unknown): void {
    const fields = asObject(payload);
    // The host names here the viewer whom it answers.
    const viewerId = asText(fields?.hostId);
    this.#questions.close(host.clientId, viewerId);
    const request = this.#between(viewerId, host.clientId);
    if (!request) return;
    if (request.stage === 'delivered') request.stage = 'answered';
    const sdp = this.tamper(asText(fields?.sdp) ?? '');
    this.#tellViewer(request, 'sdp:answer', { sdp, fromId: host.line });
  }

  response(host: Connection, payload: unknown): void {
    const fields = asObject(payload) ?? {};
    const accepted = asBoolean(fields.accepted) === true;
    const request = this.#respondedTo(host, fields, accepted);
    if (!request) return;
    if (accepted) {
      request.stage = 'accepted';
      const { viewerId, deviceId } = request;
      this.#options.witness?.began(viewerId, deviceId, this.#directory.find(viewerId)?.identity);
      this.#tellViewer(request, 'connection:response', { accepted, clientId: host.clientId });
      return;
    }
    this.#requests.delete(key(request.viewerId, request.deviceId));
    this.#tellViewer(request, 'connection:refused', { reason: asText(fields.reason) });
  }

  captureAgain(host: Connection, payload: unknown): void {
    const { viewerId, ...rest } = asObject(payload) ?? {};
    this.#questions.close(host.clientId, asText(viewerId));
    const request = this.#between(asText(viewerId), host.clientId);
    if (request) this.#tellViewer(request, 'capture:reauth', { ...rest, clientId: host.clientId });
  }

  // What both send.

  candidate(from: Connection, payload: unknown): void {
    const fields = asObject(payload);
    const targetId = asText(fields?.targetId);
    const candidate = fields?.candidate;
    if (!isViewerId(from.clientId ?? '')) {
      const request = this.#between(targetId, from.clientId);
      if (request) this.#tellViewer(request, 'ice:candidate', { fromId: from.line, candidate });
      return;
    }
    const held = this.#heldBetween(from.clientId, targetId).at(-1);
    const request = held ?? this.#between(from.clientId, targetId);
    if (request && (held || request.stage === 'starting')) {
      request.candidates.push(candidate);
    } else if (!this.#isAbsent(from, targetId) && request) {
      const { viewerId, deviceId } = request;
      this.#directory.find(deviceId)?.tell('ice:candidate', { fromId: viewerId, candidate });
    }
  }

  end(from: Connection, payload: unknown): void {
    const peerId = asText(asObject(payload)?.peerId);
    for (const held of this.#heldBetween(from.clientId, peerId)) this.#held.delete(held);
    const request = this.#between(from.clientId, peerId) ?? this.#between(peerId, from.clientId);
    if (!request || peerId === undefined) return;
    this.#requests.delete(key(request.viewerId, request.deviceId));
    const reason = from.clientId === request.viewerId ? 'client' : null;
    this.#options.witness?.ended(request.viewerId, request.deviceId, reason);
    this.#directory.find(peerId)?.tell('session:ended', { peerId: from.clientId });
  }

  /** Ends all sessions of a device, or the one of a viewer, as the service may do at any time. */
  terminate(clientId: string, reason?: string): void {
    const ended = [...this.#requests.values(), ...this.#held].filter(
      ({ viewerId, deviceId }) => viewerId === clientId || deviceId === clientId,
    );
    for (const request of ended) {
      this.#requests.delete(key(request.viewerId, request.deviceId));
      this.#held.delete(request);
      this.#options.witness?.ended(request.viewerId, request.deviceId, 'access_revoked');
      this.#tellViewer(request, 'session:terminated', { reason });
      if (request.deviceId === clientId) continue;
      this.#directory.find(request.deviceId)?.tell('session:ended', { peerId: clientId });
    }
    if (isViewerId(clientId)) return;
    // Also without a request: its user may still be asked about a viewer that has left.
    this.#questions.closeAll(clientId);
    this.#directory.find(clientId)?.tell('session:terminated', { reason });
  }

  async #admit(request: Request): Promise<void> {
    const { deviceId } = request;
    const start = this.#directory.find(deviceId) ? undefined : this.#options.bringUp?.(deviceId);
    if (start) {
      // One that fails to start is offline, which the viewer is told below.
      await Promise.allSettled([start]);
      if (!this.#at('starting').includes(request)) return;
    }
    if (!this.#approvalNeeded || this.#objection(request)) {
      this.#pass(request);
      return;
    }
    const { requestId, viewerId } = request;
    this.#requests.delete(key(viewerId, deviceId));
    this.#held.add(request);
    this.#tellViewer(request, 'connection:sent', { status: 'pending_approval', requestId });
  }

  #pass(request: Request): void {
    const code = this.#objection(request);
    if (code) {
      this.#requests.delete(key(request.viewerId, request.deviceId));
      this.#tellViewer(request, 'connection:error', turnedDown(code));
    } else {
      this.#deliver(request);
    }
  }

  #objection({ deviceId, fields }: Request): string | null {
    const host = this.#directory.find(deviceId);
    if (!host) return 'host_offline';
    const guestToken = asText(fields.guestToken);
    if (guestToken !== undefined)
      return this.#isGuest(guestToken, deviceId) ? null : 'guest_denied';
    return host.identity.kind === 'guestHost' ? 'guest_token_required' : null;
  }

  #isGuest(token: string | undefined, deviceId: string): boolean {
    const identity = token === undefined ? null : this.#options.identify(token);
    return identity?.kind === 'guest' && identity.clientId === deviceId;
  }

  #isUnattended({ deviceId, accountId, fields }: Request): boolean {
    const token = asText(fields.unattendedToken);
    const identity = token === undefined ? null : this.#options.identify(token);
    return (
      identity?.kind === 'unattended' &&
      identity.clientId === deviceId &&
      identity.accountId === accountId
    );
  }

  #deliver(request: Request): void {
    const { viewerId, deviceId, accountId, fields } = request;
    const host = this.#directory.find(deviceId);
    const identity = this.#directory.find(viewerId)?.identity;
    request.stage = 'delivered';
    this.#questions.open(request);
    host?.tell('connection:request', {
      viewerId,
      // A host knows the account that asks under this name.
      hostId: accountId,
      clientId: deviceId,
      mode: 'control',
      sdp: fields.sdp,
      toolsOnly: fields.toolsOnly === true,
      unattended: this.#isUnattended(request),
      guest: this.#isGuest(asText(fields.guestToken), deviceId),
      requesterEmail: identity && 'email' in identity ? identity.email : undefined,
      brandingOrgId: accountId === null ? undefined : this.#options.organisationOf?.(accountId),
    });
    for (const candidate of request.candidates.splice(0)) {
      host?.tell('ice:candidate', { fromId: viewerId, candidate });
    }
  }

  async #approve(request: Request): Promise<void> {
    const { requestId, viewerId } = request;
    await this.#directory.untilOnline(viewerId);
    if (request.fields.offerRefresh === true) {
      const sdp = await new Promise<string | undefined>((resolve) => {
        request.takeFreshOffer = resolve;
        setTimeout(resolve, FRESH_OFFER_WAIT_MS, undefined);
        this.#tellViewer(request, 'connection:offer-refresh', { requestId });
      });
      if (sdp !== undefined) request.fields = { ...request.fields, sdp };
    }
    await this.#directory.untilOnline(viewerId);
    // The viewer may have left, or somebody else decided.
    if (!this.#held.delete(request)) return;
    this.#requests.set(key(viewerId, request.deviceId), request);
    this.#tellViewer(request, 'connection:approved-by-admin', { requestId });
    this.#pass(request);
  }

  #at(stage: Request['stage']): Request[] {
    return [...this.#requests.values()].filter((request) => request.stage === stage);
  }

  #heldBetween(viewerId?: string | null, deviceId?: string | null): Request[] {
    return [...this.#held].filter(
      (request) => request.viewerId === viewerId && request.deviceId === deviceId,
    );
  }

  /** Turns down a message to a host that isn't there. */
  #isAbsent(viewer: Connection, deviceId: string | undefined): boolean {
    if (deviceId === undefined || this.#directory.find(deviceId)) return false;
    viewer.tell('connection:error', turnedDown('host_offline'));
    return true;
  }

  #between(viewerId?: string | null, deviceId?: string | null): Request | undefined {
    return viewerId && deviceId ? this.#requests.get(key(viewerId, deviceId)) : undefined;
  }

  /**
   * A host may name only the account in its response. Then it is the request that was answered
   * last if the host accepts, and the one that has waited longest if it refuses.
   */
  #respondedTo(host: Connection, fields: JsonObject, accepted: boolean): Request | undefined {
    const named = asText(fields.viewerId);
    const account = asText(fields.hostId) ?? null;
    if (accepted && named === undefined) {
      return this.#at('answered').findLast(
        ({ deviceId, accountId }) => deviceId === host.clientId && accountId === account,
      );
    }
    const viewerId = named ?? this.#questions.oldest(host.clientId, account);
    this.#questions.close(host.clientId, viewerId);
    return this.#between(viewerId, host.clientId);
  }

  #tellViewer(request: Request, event: string, payload: JsonObject): void {
    this.#directory.find(request.viewerId)?.tell(event, payload);
  }
}

const turnedDown = (code: string) => ({ code, error: code.replaceAll('_', ' ') });
const key = (viewerId: string, deviceId: string) => `${viewerId} → ${deviceId}`;
