/*
 * Runs the assistant calls against a fake service that keeps each request and gives the reply set
 * for its method and path, so both what is sent and what is made of the answer are checked. The
 * wording of failures is tested apart from that, by handing errors straight to the function that
 * describes them.
 */
import { FakeService } from '../../tests/unit/FakeService';
import { ApiError, apiErrorFrom } from './ApiError';
import { apiAgentTurn, apiListOrgLlmModels, describeAssistantError } from './assistant';

test('the assistant is sent only what there is, and answers with what can be used', async () => {
  const service = new FakeService();
  // An answer that isn't text is left out of the turn, and the tool call alone keeps the turn from
  // being refused.
  const message = { reasoning: 'r', toolCall: { tool: 'ls', args: { path: '/' } }, answer: 5 };
  service.on('POST /assistant/agent/turn', { status: 200, body: { message } });
  expect(await apiAgentTurn('org', [{ role: 'user', content: 'Hi' }], '')).toEqual({
    reasoning: 'r',
    toolCall: message.toolCall,
  });
  expect(service.requests[0]?.body).toEqual({
    organizationId: 'org',
    messages: [{ role: 'user', content: 'Hi' }],
  });
  // The entry without an id is dropped; the one without a label stays and gets no label member.
  const models = [{ id: 'm', label: 'M' }, { label: 'nameless' }, { id: 'n' }];
  service.on('POST /assistant/organizations/a%2Fb/llm-models', { status: 200, body: { models } });
  expect(await apiListOrgLlmModels('a/b')).toEqual([{ id: 'm', label: 'M' }, { id: 'n' }]);
});

// A 503 stands here twice: its plain text is shown as it came, but markup counts as a gateway's
// page and gives the connection message.
test.each<[unknown, string]>([
  [new ApiError(401, 'x'), 'Session expirée — reconnectez-vous.'],
  [new ApiError(503, 'Down'), 'Down'],
  [apiErrorFrom(429, '{"message":"Too many requests"}'), 'Too many requests'],
  ...[
    apiErrorFrom(503, '<html><h1>503 Service Unavailable</h1></html>'),
    apiErrorFrom(524, 'error code: 524'),
    apiErrorFrom(401, '{"message":"Unauthorized"}', 'transient'),
    new TypeError('Failed to fetch'),
    new Error('TIME_LIMIT'),
  ].map((failure): [Error, string] => [failure, 'Connection error. Check your network.']),
  ['thrown', 'Échec du diagnostic. Réessayez.'],
])('the assistant says of %p: %s', (error, text) => {
  expect(describeAssistantError(error)).toBe(text);
});
