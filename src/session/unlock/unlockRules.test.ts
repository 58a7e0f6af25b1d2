import { initialAccountSelection } from '../ground/offeredAccounts';
import { canSubmitUnlock } from './useUnlock';

const ACCOUNTS = ['a', 'b'].map((username) => ({ username, display: username }));

test.each([
  ['b', 'a', 'a'],
  ['b', 'c', 'b'],
  ['z', '', ''],
  [undefined, '', ''],
])('preselected %s, chosen %s: %s', (preselect, current, selected) => {
  expect(initialAccountSelection(ACCOUNTS, preselect, current)).toBe(selected);
});

test.each([
  ['', ACCOUNTS, 'a', false],
  ['secret', [], '', true],
  ['secret', ACCOUNTS, '', false],
  ['secret', ACCOUNTS, 'b', true],
])('password "%s", %j, selected "%s": %s', (password, accounts, selected, allowed) => {
  expect(canSubmitUnlock(password, accounts, selected)).toBe(allowed);
});
