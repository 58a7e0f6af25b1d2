// What Android's screen reader hears of these components.
import { render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Bubble } from './Bubble';
import { CheckBox } from './CheckBox';
import { ErrorLine } from './ErrorLine';
import { ChoiceField, Field } from './Field';
import { InApp } from './InApp';
import { LoadErrorBanner } from './LoadErrorBanner';
import { Notice } from './Notice';
import { Placeholder } from './Placeholder';
import { Row } from './Row';

/**
 * Each component is rendered inside `InApp`, as the pickers' tests do it.
 */
const show = (element: ReactElement) => render(element, { wrapper: InApp });
const go = () => undefined;

// The same words reach the three components through different props: the row gets them in two,
// `sublabel` and `value`, and must join them with a comma to match the others.
test.each([
  ['a row', <Row key="" label="Dim" sublabel="For viewers" value="Granted" onPress={go} />],
  [
    'a check box',
    <CheckBox key="" label="Dim" hint="For viewers, Granted" checked onChange={go} />,
  ],
  ['a choice', <ChoiceField key="" prompt="Dim" value="For viewers, Granted" onPress={go} />],
])('%s says all that it shows', async (_what, element) => {
  await show(element);
  // Label and value are compared apart, so a component that packs everything into its label fails.
  const { accessibilityLabel, accessibilityValue } = screen.getByLabelText('Dim').props;
  // React Native joins the two itself.
  expect([accessibilityLabel, accessibilityValue.text]).toEqual(['Dim', 'For viewers, Granted']);
});

// The sample "123456" tells nobody what to type, so the label has to come through as the hint.
test('a field whose placeholder is a sample still says what it is for', async () => {
  await show(<Field label="Code" placeholder="123456" />);
  expect(screen.getByLabelText('Code').props.accessibilityHint).toBe('Code');
});

// The message is one from the other side and the latest; the other cases need nothing but their
// text.
test.each([
  ['a failed load', <LoadErrorBanner key="" text="News" onRetry={go} />],
  ['an error', <ErrorLine key="" text="News" />],
  ['a notice', <Notice key="" tone="warning" text="News" />],
  ['an empty sheet', <Placeholder key="" text="News" />],
  ["somebody else's message", <Bubble key="" isLatest isMine={false} text="News" />],
])('%s is read out by itself', async (_what, element) => {
  await show(element);
  // The live region may sit on the text itself or on a view around it, so the search climbs to the
  // nearest element that has one. If none has, it ends at the root and the expectation fails.
  let region = screen.getByText('News');
  while (region.parent && !region.props.accessibilityLiveRegion) region = region.parent;
  // A plain view that may collapse doesn't hold its children on Android.
  expect(region.props).toMatchObject({ accessibilityLiveRegion: 'polite', collapsable: false });
});
