// In a browser it hands the layout direction to everything inside, and says once for the whole page
// what Android knows by itself: the language, where the focus is, how things appear and grow.
import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { useLanguage } from '#/i18n/i18n';
import { isLayoutRtl } from '#/platform/window/layoutDirection';
import { noteTap, SecondTapShield } from './SecondTapShield';

const PAGE_STYLE = `
:where(:focus-visible) { outline: 2px solid #3b82f6; outline-offset: 2px; }
input:-webkit-autofill { transition: background-color 1000000s, color 1000000s; }
::placeholder { unicode-bidi: plaintext; }
textarea { field-sizing: content; }
* { scrollbar-color: rgba(148, 163, 184, 0.45) transparent; scrollbar-width: thin; }
[role=button] { hyphens: auto; }
/* A double click on something without text would select the whole page, and every screen after it. */
[data-testid='second tap'] { user-select: none; }
@media (hover: hover) {
  [role=button]:not([aria-disabled=true]):hover { filter: brightness(1.08); }
}
@media (prefers-reduced-motion: no-preference) {
  [data-enter=fade] { animation: enter-fade 160ms ease-out; }
  [data-enter=rise] { animation: enter-rise 240ms cubic-bezier(0.2, 0.8, 0.2, 1); }
}
@keyframes enter-fade { from { opacity: 0; } }
@keyframes enter-rise { from { transform: translateY(100%); } }
`;

export function LayoutRoot({ children }: { children: ReactNode }) {
  const language = useLanguage();
  useEffect(() => {
    document.documentElement.lang = language;
  }, [language]);
  useEffect(() => {
    const note = ({ clientX, clientY }: PointerEvent) => noteTap(clientX, clientY);
    window.addEventListener('pointerup', note, true);
    return () => window.removeEventListener('pointerup', note, true);
  }, []);
  // react-native-web knows the property, React Native's types don't.
  const direction = { dir: isLayoutRtl() ? 'rtl' : 'ltr' };
  return (
    <View {...direction} style={{ flex: 1 }}>
      <style href="tresolva-page" precedence="default">
        {PAGE_STYLE}
      </style>
      {children}
      <SecondTapShield />
    </View>
  );
}
