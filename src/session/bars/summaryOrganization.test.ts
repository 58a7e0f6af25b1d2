import { act, renderHook } from '@testing-library/react-native';
import { FakeService, ok } from '../../../tests/unit/FakeService';
import { holdClock } from '../../../tests/unit/holdClock';
import { useSummaryOrganization } from './useSummaryOrganization';

holdClock();

test('organisations that could not be read as a session began are asked for again', async () => {
  const service = new FakeService();
  const clinic = { id: 'o', name: 'Clinic' };
  service.on('GET /organizations', 'unreachable');
  const { result } = await renderHook(useSummaryOrganization);
  service.on('GET /organizations', ok([{ role: 'admin', organization: clinic }]));
  await act(() => jest.advanceTimersByTimeAsync(30_000));
  expect(result.current).toMatchObject(clinic);
});
