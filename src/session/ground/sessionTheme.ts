// The colours and shapes of everything that lies over the remote picture. They are dark whatever the
// app's own look is: nobody knows what the picture shows, and dark surfaces leave it the light.
import { radius } from '#/ui/theme';

export const sessionColors = {
  /** Behind the picture. */
  screen: '#000000',
  /** Bars, banners and small panels: the picture shines through a little. */
  bar: 'rgba(13,19,32,0.95)',
  /** A bar over what the viewer points at. */
  clearBar: 'rgba(13,19,32,0.66)',
  /** The same for banners that stand out. White text can be read on this red also over a white page. */
  clearDanger: 'rgba(185,0,0,0.72)',
  clearWarning: 'rgba(251,191,36,0.66)',
  /** What is read rather than glanced at. */
  panel: 'rgba(13,19,32,0.97)',
  /** Side panels and cards: as the app's own sheets are in the dark. */
  sheet: '#1c2740',
  /** A button, field or row on any of these. */
  raised: 'rgba(148,163,184,0.16)',
  border: 'rgba(148,163,184,0.26)',
  /** Over a picture that is not live. */
  dim: 'rgba(4,8,16,0.72)',
  text: '#f8fafc',
  subtext: '#cbd5e1',
  faint: '#94a3b8',
  accent: '#3b82f6',
  accentSoft: 'rgba(59,130,246,0.32)',
  onAccent: '#ffffff',
  danger: '#dc2626',
  /** Text and icons of what ends or destroys something. */
  dangerText: '#fca5a5',
  dangerSoft: 'rgba(248,113,113,0.2)',
  success: '#22c55e',
  warning: '#fbbf24',
  onWarning: '#1c1300',
} as const;

export const sessionRadius = {
  button: radius.md,
  panel: radius.lg,
  sheet: radius.xl,
  pill: radius.pill,
} as const;
