/*
 * Tests the password rules as plain functions over a table of samples, then the list that a user
 * sees, rendered inside the app's wrapper.
 */
import { render, screen } from '@testing-library/react-native';
import { InApp } from '#/ui/InApp';
import { PasswordChecklist } from './PasswordChecklist';
import { isCompliantPassword, passwordChecks } from './passwordPolicy';

// Length counts UTF-16 units: the emoji takes two, so 8 + 2 = 10 is just enough.
test.each([
  ['', 'length upper lower digit special'],
  ['Abcdefgh12', 'special'],
  ['Abcdef 12', 'length'],
  ['Abcdefg 12', ''],
  ['école 12345', 'upper'],
  ['ÉCOLE-12345', 'lower'],
  ['École-abcde', 'upper digit'],
  ['Abcdefg1😀', ''],
  ['Abcdefg١٢٣', 'digit'],
])('"%s" lacks: %s', (password, lacks) => {
  // Unmet rules are joined in the order of the object's keys, so each row must name them in that
  // order.
  const missing = Object.entries(passwordChecks(password)).flatMap(([rule, met]) =>
    met ? [] : rule,
  );
  expect(missing.join(' ')).toBe(lacks);
  expect(isCompliantPassword(password)).toBe(lacks === '');
});

test('the checklist tells each rule, met or not, to the eye and to a screen reader', async () => {
  await render(<PasswordChecklist password="Abcdefg12" />, { wrapper: InApp });
  expect(screen.getAllByRole('listitem').map((rule) => rule.props.accessibilityLabel)).toEqual([
    '✗ At least 10 characters',
    '✓ An uppercase letter',
    '✓ A lowercase letter',
    '✓ A digit',
    '✗ A special character',
  ]);
});
