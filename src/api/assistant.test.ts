import { FakeService } from '../../tests/unit/FakeService';
import { ApiError } from './ApiError';
import { apiAgentTurn, apiListOrgLlmModels, describeAssistantError } from './assistant';

test('the assistant is sent only what there is, and answers with what can be used', async () => {
  const service = new FakeService();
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
  const models = [{ id: 'm', label: 'M' }, { label: 'nameless' }, { id: 'n' }];
  service.on('POST /assistant/organizations/a%2Fb/llm-models', { status: 200, body: { models } });
  expect(await apiListOrgLlmModels('a/b')).toEqual([{ id: 'm', label: 'M' }, { id: 'n' }]);
});

test.each([
  [new ApiError(401, 'x'), 'Session expirée — reconnectez-vous.'],
  [new ApiError(503, 'Down'), 'Down'],
  [new Error('No network'), 'No network'],
  ['thrown', 'Échec du diagnostic. Réessayez.'],
])('the assistant says of %p: %s', (error, text) => {
  expect(describeAssistantError(error)).toBe(text);
});
