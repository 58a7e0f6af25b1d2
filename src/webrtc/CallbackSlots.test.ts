import { CallbackSlots } from './CallbackSlots';

test('a listener hears beside the owner of a slot, until it leaves', () => {
  const { onChatMessage } = new CallbackSlots();
  const heard: string[] = [];
  onChatMessage((text) => heard.push(`owner ${text}`));
  const leave = onChatMessage.listen((text) => heard.push(`sheet ${text}`));
  onChatMessage.tell('a');
  leave();
  onChatMessage.tell('b');
  expect(heard).toEqual(['owner a', 'sheet a', 'owner b']);
});
