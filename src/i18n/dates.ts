// Dates as the readers of a language write them.
import { onAppActiveChange } from '#/platform/device/appState';

const DATE = { day: 'numeric', month: 'long', year: 'numeric' } as const;
const DATE_AND_TIME = { ...DATE, month: 'short', hour: 'numeric', minute: '2-digit' } as const;
const TIME = { hour: '2-digit', minute: '2-digit' } as const;

/** The Serbian texts are in Latin letters; left to itself, the device would write Cyrillic months. */
const localeOf = (language: string) => (language === 'sr' ? 'sr-Latn' : language);

/** Making a format costs far more than using it. */
const made = new Set<Map<string, Intl.DateTimeFormat>>();

// A format keeps the time zone in which it was made, and that changes while the user is elsewhere.
onAppActiveChange(() => {
  for (const formats of made) formats.clear();
});

function formatter(parts: Intl.DateTimeFormatOptions) {
  const formats = new Map<string, Intl.DateTimeFormat>();
  made.add(formats);
  return (time: string | number, language: string): string => {
    const date = new Date(time);
    if (Number.isNaN(date.getTime())) return '';
    const format = formats.get(language) ?? new Intl.DateTimeFormat(localeOf(language), parts);
    formats.set(language, format);
    return format.format(date);
  };
}

// Each takes an ISO text or milliseconds, and gives the empty text for what is no time.
export const formatDate = formatter(DATE);
export const formatDateTime = formatter(DATE_AND_TIME);
export const formatHistoryDate = formatter({ ...DATE_AND_TIME, ...TIME });
export const formatFileDate = formatter({ ...DATE_AND_TIME, ...TIME, day: '2-digit' });
export const formatTimeOfDay = formatter(TIME);
