import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { InApp } from '../InApp';
import { confirmDialog, type Dialog, showDialog } from './dialogs';

const until = new AbortController().signal;

async function pressBack(title: string) {
  await fireEvent(screen.getByLabelText(title), 'requestClose');
}

test('dialogs that come at once show one after the other, and each is answered once', async () => {
  const first = jest.fn();
  const second = jest.fn();
  await render(<InApp>{null}</InApp>);
  await act(() => {
    showDialog({ until, title: 'First', buttons: [{ label: 'Got it', onPress: first }] });
    showDialog({ until, title: 'Second', buttons: [{ label: 'Got it', onPress: second }] });
  });
  expect(screen.queryByText('Second')).toBeNull();
  await fireEvent.press(screen.getByText('Got it'));
  expect(first).toHaveBeenCalledTimes(1);
  expect(second).not.toHaveBeenCalled();
  expect(screen.getByText('Second')).toBeTruthy();
  await fireEvent.press(screen.getByText('Got it'));
  expect(second).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('Second')).toBeNull();
});

test.each([
  ['its action', () => fireEvent.press(screen.getByText('Remove')), true],
  ['the back button', () => pressBack('Remove?'), false],
])('a question answered by %s gives %s', async (_how, answer, expected) => {
  await render(<InApp>{null}</InApp>);
  const answers: boolean[] = [];
  await act(() => {
    void confirmDialog({ until, title: 'Remove?', action: 'Remove' }).then((yes) =>
      answers.push(yes),
    );
  });
  await answer();
  expect(answers).toEqual([expected]);
});

const stay: Dialog['buttons'] = [{ label: 'Never' }, { label: 'Go on' }];
test.each<[string, Partial<Dialog>, boolean]>([
  ['a notice', {}, true],
  ['a question with a way out', { buttons: [...stay, { label: 'No', style: 'cancel' }] }, true],
  ['a question without one', { buttons: stay }, false],
  ['a question that insists', { dismissable: false }, false],
  ['a lone destructive button', { buttons: [{ label: 'Erase', style: 'destructive' }] }, false],
])('the back button closes %s', async (_name, dialog, closes) => {
  await render(<InApp>{null}</InApp>);
  await act(() => showDialog({ until, title: 'Title', ...dialog }));
  await pressBack('Title');
  expect(screen.queryByText('Title') === null).toBe(closes);
  const left = screen.queryAllByRole('button').at(-1);
  if (left) await fireEvent.press(left);
});
