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
  /** waiting for its host to start → waiting for an administrator → with the host → answered */
  stage: 'starting' | 'approval' | 'delivered' | 'answered' | 'accepted';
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
  readonly #requests = new Map<string, Request>();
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

  async approve(): Promise<void> {
    await Promise.all(this.#at('approval').map((request) => this.#approve(request)));
  }

  reject(reason?: string): void {
    for (const request of this.#at('approval')) {
      const { requestId, viewerId, deviceId } = request;
      this.#requests.delete(key(viewerId, deviceId));
      this.#tellViewer(request, 'connection:rejected-by-admin', { requestId, reason });
    }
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
    const request = this.#at('approval').find(
      ({ requestId, viewerId }) => requestId === fields?.requestId && viewerId === viewer.clientId,
    );
    if (request && sdp !== undefined) request.takeFreshOffer?.(sdp);
  }

  /** An offer that restarts a session's transport. */
  offer(viewer: Connection, payload: unknown): void {
    const fields = asObject(payload);
    const request = this.#between(viewer.clientId, asText(fields?.clientId));
    if (!request) return;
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
    this.#tellViewer(request, 'sdp:answer', { sdp, fromId: host.clientId });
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
    const request = this.#between(from.clientId, targetId);
    if (request && ['starting', 'approval'].includes(request.stage)) {
      request.candidates.push(candidate);
    } else if (targetId !== undefined && (request || this.#between(targetId, from.clientId))) {
      this.#directory.find(targetId)?.tell('ice:candidate', { fromId: from.clientId, candidate });
    }
  }

  end(from: Connection, payload: unknown): void {
    const peerId = asText(asObject(payload)?.peerId);
    const request = this.#between(from.clientId, peerId) ?? this.#between(peerId, from.clientId);
    if (!request || peerId === undefined) return;
    this.#requests.delete(key(request.viewerId, request.deviceId));
    const reason = from.clientId === request.viewerId ? 'client' : null;
    this.#options.witness?.ended(request.viewerId, request.deviceId, reason);
    this.#directory.find(peerId)?.tell('session:ended', { peerId: from.clientId });
  }

  /** Ends all sessions of a device, or the one of a viewer, as the service may do at any time. */
  terminate(clientId: string, reason?: string): void {
    const ended = [...this.#requests.values()].filter(
      ({ viewerId, deviceId }) => viewerId === clientId || deviceId === clientId,
    );
    for (const request of ended) {
      this.#requests.delete(key(request.viewerId, request.deviceId));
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
    const code = this.#objection(request);
    if (code) {
      this.#requests.delete(key(request.viewerId, request.deviceId));
      this.#tellViewer(request, 'connection:error', { code, error: code.replaceAll('_', ' ') });
    } else if (this.#approvalNeeded) {
      request.stage = 'approval';
      const { requestId } = request;
      this.#tellViewer(request, 'connection:sent', { status: 'pending_approval', requestId });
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
    const { requestId } = request;
    if (request.fields.offerRefresh === true) {
      const sdp = await new Promise<string | undefined>((resolve) => {
        request.takeFreshOffer = resolve;
        setTimeout(resolve, FRESH_OFFER_WAIT_MS, undefined);
        this.#tellViewer(request, 'connection:offer-refresh', { requestId });
      });
      if (sdp !== undefined) request.fields = { ...request.fields, sdp };
    }
    // The viewer may have left or asked anew, or somebody else decided.
    if (!this.#at('approval').includes(request)) return;
    this.#tellViewer(request, 'connection:approved-by-admin', { requestId });
    this.#deliver(request);
  }

  #at(stage: Request['stage']): Request[] {
    return [...this.#requests.values()].filter((request) => request.stage === stage);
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

const key = (viewerId: string, deviceId: string) => `${viewerId} → ${deviceId}`;
