// The contacts, the histories and the support chat, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
import { type FakeService, type HeldRequest, ok } from '../../../tests/unit/FakeService';
import { holdClock } from '../../../tests/unit/holdClock';
import { setAppState } from '../../../tests/unit/sharedPhone';
import { press, settle, signIn, sockets, startApp } from '../../../tests/unit/wholeApp';

/** The account's computer. */
const HOST = '444555666';
const CONTACTS = 'GET /contacts?limit=100';
const SESSIONS = 'GET /sessions/history?limit=200';
const NOTES = `/machines/${HOST}/interventions`;

const dana = { id: 'c/1', name: 'Dana', machineId: HOST, email: 'dana@example.org' };
const eli = { id: 'c2', name: 'Eli', machineId: '42' };
const contacts = (...data: object[]) => ok({ data });

holdClock();

let service: FakeService;

async function answer(call: string | HeldRequest, ...reply: Parameters<HeldRequest['answer']>) {
  (typeof call === 'string' ? service.last(call) : call).answer(...reply);
  await settle();
}

async function open(button: string) {
  service = await startApp();
  service.on(
    'GET /organizations',
    ok([{ role: 'admin', organization: { id: 'o', name: 'Clinic' } }]),
  );
  service.on('POST /auth/logout', { status: 204 });
  await signIn();
  await press(button);
}

const type = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);
const shows = (text: string | RegExp) => screen.queryAllByText(text).length > 0;
const choose = (name: string) => fireEvent.press(screen.getByRole('radio', { name }));
async function closeForm(title: string) {
  // The button that opens it may have the same name.
  const sheet = screen.getAllByLabelText(title).at(-1);
  if (!sheet) throw new Error('The form is not open');
  await fireEvent(sheet, 'requestClose');
}

/** A save looks first at what has become of the record. */
async function saveOver(call: string, list: Parameters<HeldRequest['answer']>[0]) {
  await press('Save');
  await answer(call, list);
}

test('a contact is saved as its whole form, which stays open until the service has answered', async () => {
  await open('Contacts');
  await answer(CONTACTS, contacts({ ...dana, organizationId: 'o' }));
  await press('Edit contact');
  await type('Email (optional)', ' ');
  await type('Device ID', '987-654 3210');
  await choose('Only me');
  await saveOver(CONTACTS, contacts({ ...dana, organizationId: 'o' }));
  await closeForm('Edit contact');
  expect(service.last('PATCH /contacts/c%2F1').body).toEqual({
    name: 'Dana',
    machineId: '987654321',
  });

  await answer('PATCH /contacts/c%2F1', ok({}));
  expect(service.last('PATCH /contacts/c%2F1/organization').body).toEqual({ organizationId: null });
  await answer('PATCH /contacts/c%2F1/organization', { status: 403 });
  expect(shows(/don't have permission to share/)).toBe(true);
  expect(screen.getByLabelText('Device ID').props.value).toBe('987654321');

  // The half that was saved shows in the list.
  await answer(CONTACTS, contacts({ ...dana, machineId: '987654321', email: undefined }));
  await closeForm('Edit contact');
  expect([shows('987654321'), shows('Device ID')]).toEqual([true, false]);
  await press('Add contact');
  expect(shows(/don't have permission/)).toBe(false);
});

test('"Only me" holds although an earlier answer was lost', async () => {
  const OWNER = 'PATCH /contacts/c%2F1/organization';
  await open('Contacts');
  await answer(CONTACTS, contacts(dana));
  service.on('PATCH /contacts/c%2F1', ok({}));
  await press('Edit contact');
  await choose('Shared with Clinic');
  await saveOver(CONTACTS, contacts(dana));
  await answer(OWNER, 'unreachable');
  await choose('Only me');
  await saveOver(CONTACTS, contacts(dana));
  expect(service.last(OWNER).body).toEqual({ organizationId: null });
});

test.each(['in the list', 'on a dead line'])(
  'a contact that was made although the answer was lost is made once: %s',
  async (told) => {
    const fay = { id: 'c3', name: 'Fay', machineId: '111222333' };
    await open('Contacts');
    await answer(CONTACTS, contacts(dana));
    const creations = () => service.calls.filter((call) => call === 'POST /contacts').length;
    await press('Add contact');
    await type('Name', ' Fay ');
    await type('Device ID', fay.machineId);
    await press('Save');
    await answer('POST /contacts', 'unreachable');
    if (told === 'on a dead line') {
      await answer(CONTACTS, 'unreachable');
      await press('Save');
    }
    await answer(CONTACTS, contacts(dana, fay));
    expect([creations(), shows('Device ID')]).toEqual([1, false]);

    await press('Add contact');
    expect(screen.getByLabelText('Name')).toHaveDisplayValue('');
  },
);

test.each(['saved again', 'left and opened again'])(
  'a service record that was not made is none of those from before, which no list has shown: %s',
  async (road) => {
    const title = 'Monthly maintenance';
    await open('Device history');
    service.on(`GET ${NOTES}`, 'unreachable');
    await answer(`GET ${NOTES}`, 'unreachable');
    await press('Add service record');
    await type('Title', title);
    await press('Save');
    await answer(`POST ${NOTES}`, 'unreachable');

    service.on(`GET ${NOTES}`, ok({ interventions: [{ id: 'last month', title }] }));
    if (road === 'left and opened again') {
      await closeForm('New service record');
      await press('Back');
      await press('Device history');
      await press('Add service record');
    }
    expect(screen.getByLabelText('Title')).toHaveDisplayValue(title);
    await press('Save');
    expect(service.calls.filter((call) => call === `POST ${NOTES}`)).toHaveLength(2);
  },
);

/** Makes a contact without an answer, and types more. */
async function addFay() {
  await open('Contacts');
  await answer(CONTACTS, contacts(dana));
  await press('Add contact');
  await type('Name', 'Fay');
  await type('Device ID', '111222333');
  await press('Save');
  await answer('POST /contacts', 'unreachable');
  await type('Email (optional)', 'fay@example.org');
  return { id: 'c3', name: 'Fay', machineId: '111222333' };
}

test('what is added to a contact whose making was never confirmed makes no second one', async () => {
  const fay = await addFay();
  await answer(CONTACTS, contacts(dana, fay));
  await press('Save');
  await answer(CONTACTS, contacts(dana, fay));
  await answer('PATCH /contacts/c3', ok({}));
  await answer(CONTACTS, 'unreachable');
  expect(shows(/fay@example\.org/)).toBe(true);
  expect(service.calls.filter((call) => call === 'POST /contacts')).toHaveLength(1);
});

test('what was typed after that waits in the contact, and not where the next one is added', async () => {
  const fay = await addFay();
  await closeForm('Add contact');
  await answer(CONTACTS, contacts(dana, fay));
  await press('Add contact');
  expect(screen.getByLabelText('Name')).toHaveDisplayValue('');
  await closeForm('Add contact');
  await press('Edit contact');
  expect(screen.getByLabelText('Email (optional)')).toHaveDisplayValue('fay@example.org');
});

test('a record that was made although no answer came, and then renamed, is not offered as a new one', async () => {
  const list = (title: string) =>
    answer(`GET ${NOTES}`, ok({ interventions: [{ id: 'n', title }] }));
  await open('Device history');
  await answer(`GET ${NOTES}`, ok({ interventions: [] }));
  await press('Add service record');
  await type('Title', 'Printer');
  await press('Save');
  await answer(`POST ${NOTES}`, 'unreachable');
  await closeForm('New service record');
  await list('Printer');
  await press('Edit service record');
  await type('Title', 'Scanner');
  await press('Save');
  await list('Printer');
  await answer(`PATCH ${NOTES}/n`, ok({}));
  await list('Scanner');
  await press('Add service record');
  expect(screen.getByLabelText('Title')).toHaveDisplayValue('');
});

test.each(['at once', 'once more was typed'])(
  'with whom a service record is shared may be changed after a save whose answer was lost: %s',
  async (saved) => {
    const title = 'Code of the safe';
    const made = ok({ interventions: [{ id: 'n', title, organizationId: 'o' }] });
    await open('Device history');
    await answer(`GET ${NOTES}`, ok({ interventions: [] }));
    await press('Add service record');
    await type('Title', title);
    await choose('Shared with Clinic');
    await press('Save');
    await answer(`POST ${NOTES}`, 'unreachable');
    await choose('Only me');
    if (saved === 'once more was typed') await type('Notes', '1234');
    await answer(`GET ${NOTES}`, made);
    await press('Save');
    await answer(`GET ${NOTES}`, made);
    expect(service.calls.at(-1)).toBe(`POST ${NOTES}`);
    expect(service.last(`POST ${NOTES}`).body).not.toHaveProperty('organizationId');
  },
);

test('a save that a sign-out has overtaken sends nothing more in the name of the next account', async () => {
  await open('Contacts');
  await answer(CONTACTS, contacts({ ...dana, organizationId: 'o' }));
  await press('Edit contact');
  await choose('Only me');
  await saveOver(CONTACTS, contacts({ ...dana, organizationId: 'o' }));
  const firstHalf = service.last('PATCH /contacts/c%2F1');
  await act(async () => triggerSessionRevoked());
  await signIn();
  await answer(firstHalf, ok({}));
  expect(service.calls).not.toContain('PATCH /contacts/c%2F1/organization');
});

test('Back keeps what was typed, for its record and its account, until it is sent or cancelled', async () => {
  const NOTE = 'Replaced the drum';
  const notes = async () => {
    await press('Device history');
    await answer(`GET ${NOTES}`, ok({ interventions: [{ id: 'n', title: 'Printer' }] }));
    await press('Add service record');
    return screen.getByLabelText('Notes').props.value;
  };
  const goBack = async () => {
    await closeForm('New service record');
    await press('Back');
  };
  await open('Support');
  await press('Close');
  expect(await notes()).toBe('');
  await type('Notes', NOTE);
  await goBack();
  expect(await notes()).toBe(NOTE);

  await press('Cancel');
  await press('Edit service record');
  expect(screen.getByLabelText('Notes')).toHaveDisplayValue('');
  await type('Notes', NOTE);
  await press('Cancel');
  await press('Back');
  expect(await notes()).toBe('');
  await type('Notes', NOTE);
  await goBack();

  await press('Sign out');
  await press('Sign out');
  await signIn();
  expect(await notes()).toBe('');
});

test('an abandoned edit comes back only over the value that it replaced', async () => {
  const reopen = async (contact: object) => {
    await press('Back');
    await press('Contacts');
    await answer(CONTACTS, contacts(contact));
    await press('Edit contact');
  };
  const value = (label: string) => screen.getByLabelText(label).props.value;
  await open('Contacts');
  await answer(CONTACTS, contacts({ ...dana, phone: '555-0101' }));
  await press('Edit contact');
  await type('Phone (optional)', '555-0109');
  await type('Name', 'Dana K.');
  await type('Name', 'Dana Kay');
  await closeForm('Edit contact');

  const corrected = { ...dana, phone: '555-0177' };
  await reopen(corrected);
  expect([value('Phone (optional)'), value('Name')]).toEqual(['555-0177', 'Dana Kay']);
  await closeForm('Edit contact');
  // What a colleague has overtaken stays given up, whatever the record holds later.
  await reopen({ ...dana, phone: '555-0101' });
  expect([value('Phone (optional)'), value('Name')]).toEqual(['555-0101', 'Dana Kay']);
});

test.each([
  ['before somebody types', '555-0177'],
  ['under somebody’s fingers', '555-0109'],
  ['after a save that failed', '555-0109'],
])(
  'a number left in the form meets a colleague’s, which comes %s: %s shows, and is saved',
  async (when, phone) => {
    const stored = contacts({ ...dana, phone: '555-0177' });
    await open('Contacts');
    await answer(CONTACTS, contacts({ ...dana, phone: '555-0101' }));
    await press('Edit contact');
    await type('Phone (optional)', '555-0109');
    await closeForm('Edit contact');

    await press('Edit contact');
    if (when === 'under somebody’s fingers') await type('Name', 'Dana Kay');
    if (when === 'after a save that failed') await saveOver(CONTACTS, 'unreachable');
    await answer(CONTACTS, stored);
    expect(screen.getByLabelText('Phone (optional)')).toHaveDisplayValue(phone);
    await saveOver(CONTACTS, stored);
    expect(service.last('PATCH /contacts/c%2F1').body).toMatchObject({ phone });
  },
);

test('a save outlasts a slow line: without the list, over the newest one that came', async () => {
  const asStored = (phone: string) => contacts({ ...dana, phone });
  await open('Contacts');
  await answer(CONTACTS, asStored('555-0101'));
  await press('Edit contact');
  await type('Name', 'Dana Kay');
  // What is typed and taken back is no change.
  await type('Phone (optional)', '555-010');
  await type('Phone (optional)', '555-0101');
  await saveOver(CONTACTS, asStored('555-0177'));
  await answer('PATCH /contacts/c%2F1', 'unreachable');
  await answer(CONTACTS, 'unreachable');
  await press('Save');
  await settle(10_000);
  const write = service.last('PATCH /contacts/c%2F1');
  expect(write.body).toMatchObject({ name: 'Dana Kay', phone: '555-0177' });
  await settle(15_000);
  await answer(write, ok({}));
  expect([shows('Dana Kay'), shows('Device ID')]).toEqual([true, false]);
});

test('a save that waits for no list of its own counts one that comes meanwhile', async () => {
  const list = (notes: string) => ok({ interventions: [{ id: 'n', title: 'Printer', notes }] });
  await open('Device history');
  await answer(`GET ${NOTES}`, list('Jam'));
  await press('Edit service record');
  const slow = service.last(`GET ${NOTES}`);
  await type('Title', 'Scanner');
  await press('Save');
  await settle(5000);
  await answer(slow, list('Jam. Drum ordered'));
  await settle(5000);
  expect(service.last(`PATCH ${NOTES}/n`).body).toMatchObject({ notes: 'Jam. Drum ordered' });
});

test('what a colleague adds while the form waits in a pocket is not overwritten', async () => {
  const asStored = (notes: string) =>
    ok({ interventions: [{ id: 'n', title: 'Printer', notes, category: 'audit' }] });
  await open('Device history');
  await answer(`GET ${NOTES}`, asStored('Jam'));
  await press('Edit service record');
  await answer(`GET ${NOTES}`, asStored('Jam'));
  await setAppState('background');
  await settle(3_600_000);
  await setAppState('active');
  await type('Title', 'Scanner');
  await press('Save');
  await answer(`GET ${NOTES}`, asStored('Jam. Drum ordered'));
  expect(service.last(`PATCH ${NOTES}/n`).body).toEqual({
    title: 'Scanner',
    notes: 'Jam. Drum ordered',
    category: 'audit',
  });
  await answer(`PATCH ${NOTES}/n`, ok({}));
  expect(shows('Jam. Drum ordered')).toBe(true);
});

test('notes that two people make too long together are not cut', async () => {
  const list = (notes: string) =>
    ok({ interventions: [{ id: 'n', title: 'Printer', notes, category: 'audit' }] });
  await open('Device history');
  await answer(`GET ${NOTES}`, list(''));
  await press('Edit service record');
  await type('Notes', 'm'.repeat(1000));
  await saveOver(`GET ${NOTES}`, list('t'.repeat(1500)));
  expect(service.calls).not.toContain(`PATCH ${NOTES}/n`);
  expect(shows(/2501 \/ 2000/)).toBe(true);
  await type('Notes', `${'t'.repeat(1500)} Short.`);
  await saveOver(`GET ${NOTES}`, list('t'.repeat(1500)));
  await answer(`PATCH ${NOTES}/n`, ok({}));
  expect([shows(/ Short\.$/), shows('Notes')]).toEqual([true, false]);
});

test('notes that two people write meanwhile are both kept, but one’s own are no second person’s', async () => {
  const PATCH = `PATCH ${NOTES}/n`;
  const list = (notes: string) =>
    answer(`GET ${NOTES}`, ok({ interventions: [{ id: 'n', title: 'Printer', notes }] }));
  const save = async (stored: string, ...reply: Parameters<HeldRequest['answer']>) => {
    await press('Save');
    await list(stored);
    await answer(PATCH, ...reply);
    return service.last(PATCH).body;
  };
  await open('Device history');
  await list('Jam');
  await press('Edit service record');
  await type('Notes', 'Jam. Drum cleaned');
  await list('Jam. Drum ordered');
  expect(screen.getByLabelText('Notes')).toHaveDisplayValue('Jam. Drum cleaned');
  const both = 'Jam. Drum ordered\nJam. Drum cleaned';
  expect(await save('Jam. Drum ordered', 'unreachable')).toMatchObject({ notes: both });

  await type('Notes', 'Drum cleaned');
  expect(await save(both, ok({}))).toMatchObject({ notes: 'Drum cleaned' });
});

test('a line that a colleague has changed on Windows stands there once', async () => {
  const list = (notes: string) => ok({ interventions: [{ id: 'n', title: 'Printer', notes }] });
  await open('Device history');
  await answer(`GET ${NOTES}`, list('Jam\nToner'));
  await press('Edit service record');
  await type('Notes', 'Jam: mended\nToner');
  await saveOver(`GET ${NOTES}`, list('Jam\r\nToner: ordered'));
  expect(service.last(`PATCH ${NOTES}/n`).body).toMatchObject({
    notes: 'Jam: mended\nToner: ordered',
  });
});

test('a line whose save never arrived is kept beside a colleague’s that is much like it', async () => {
  const list = (notes: string) => ok({ interventions: [{ id: 'n', title: 'Printer', notes }] });
  const monday = 'Monday\nToner replaced';
  await open('Device history');
  await answer(`GET ${NOTES}`, list(monday));
  await press('Edit service record');
  await type('Notes', `${monday}\nTuesday\nToner replaced`);
  await saveOver(`GET ${NOTES}`, list(monday));
  await answer(`PATCH ${NOTES}/n`, 'unreachable');
  await saveOver(`GET ${NOTES}`, list(`${monday}\nTuesday\nDrum replaced`));
  expect(service.last(`PATCH ${NOTES}/n`).body).toMatchObject({
    notes: `${monday}\nTuesday\nDrum replaced\nToner replaced`,
  });
});

test.each(['before the form closes', 'before it opens again', 'after'])(
  'what was typed after a save whose answer was lost waits for the next opening: the list comes %s',
  async (when) => {
    const list = (notes: string) =>
      answer(`GET ${NOTES}`, ok({ interventions: [{ id: 'n', title: 'Printer', notes }] }));
    await open('Device history');
    await list('Jam');
    await press('Edit service record');
    await list('Jam');
    await type('Notes', 'Jam. Drum');
    await press('Save');
    await list('Jam');
    await answer(`PATCH ${NOTES}/n`, 'unreachable');
    await type('Notes', 'Jam. Drum cleaned');
    if (when === 'before the form closes') await list('Jam. Drum');
    await closeForm('Edit service record');
    if (when === 'before it opens again') await list('Jam. Drum');
    await press('Edit service record');
    if (when === 'after') await list('Jam. Drum');
    expect(screen.getByLabelText('Notes')).toHaveDisplayValue('Jam. Drum cleaned');
  },
);

test('a colleague’s notes outlive a save that got no further than the list', async () => {
  const list = (notes: string) =>
    answer(`GET ${NOTES}`, ok({ interventions: [{ id: 'n', title: 'Printer', notes }] }));
  await open('Device history');
  await list('Jam');
  await press('Edit service record');
  await type('Title', 'Scanner');
  await press('Save');
  await list('Jam\nDrum ordered');
  await answer(`PATCH ${NOTES}/n`, 'unreachable');
  await answer(`GET ${NOTES}`, 'unreachable');
  expect(screen.getByLabelText('Notes')).toHaveDisplayValue('Jam\nDrum ordered');
});

test.each(['before it is opened again', 'after'])(
  'notes that were left unsent are kept beside what a colleague adds: the list comes %s',
  async (when) => {
    const list = (notes: string) =>
      answer(`GET ${NOTES}`, ok({ interventions: [{ id: 'n', title: 'Printer', notes }] }));
    const notes = () => screen.getByLabelText('Notes').props.value;
    await open('Device history');
    await list('Jam');
    await press('Edit service record');
    await type('Notes', 'Jam. Drum cleaned');
    await closeForm('Edit service record');
    if (when === 'after') await press('Edit service record');
    await list('Jam. Drum ordered');
    if (when !== 'after') await press('Edit service record');
    const both = 'Jam. Drum ordered\nJam. Drum cleaned';
    expect(notes()).toBe(both);
    await list('Jam. Drum ordered');
    expect(notes()).toBe(both);
  },
);

test('no older answer undoes a star or a removal, and a removal that failed comes back', async () => {
  await open('Contacts');
  await answer(CONTACTS, contacts(dana, eli));
  await press('Add to favorites');
  await answer('POST /contacts/c2/favorite', ok({}));
  const older = service.last(CONTACTS);

  await press('Delete contact');
  await press('Delete contact');
  await answer(older, contacts(dana, { ...eli, isFavorite: true }));
  expect(shows('Eli')).toBe(false);
  await answer('DELETE /contacts/c2', 'unreachable');
  expect(shows(/^Change not saved/)).toBe(true);

  const stale = service.last(CONTACTS);
  await press('Retry');
  await press('Cancel');
  await answer(CONTACTS, contacts(eli));
  await answer(stale, contacts(dana));
  expect([shows('Eli'), shows('Dana'), shows(/^Change not saved/)]).toEqual([true, false, false]);
  // Its ID can't be any device's.
  expect(screen.getByRole('button', { name: 'Connect' })).toBeDisabled();
});

test('a removal that failed says so until the record is known to be gone', async () => {
  const remove = async (...reply: Parameters<HeldRequest['answer']>) => {
    await press('Delete contact');
    await press('Delete contact');
    await answer('DELETE /contacts/c2', ...reply);
  };
  await open('Contacts');
  await answer(CONTACTS, contacts(eli));
  await remove({ status: 502, body: '<p>Bad gateway</p>'.repeat(50) });
  await answer(CONTACTS, contacts(eli));
  expect([shows('Eli'), shows('Change not saved: HTTP 502')]).toEqual([true, true]);

  await remove('unreachable');
  await answer(CONTACTS, 'unreachable');
  expect(shows(/^Change not saved: Can't reach/)).toBe(true);
  await press('Retry');
  await answer(CONTACTS, contacts(eli));

  // It is asked for again, and this time only the answer is lost.
  await press('Delete contact');
  expect(shows('Eli')).toBe(false);
  await answer('DELETE /contacts/c2', 'unreachable');
  await settle(10);
  await answer(CONTACTS, contacts());
  expect([shows('Eli'), shows(/^Change not saved/)]).toEqual([false, false]);
});

test.each([
  ['Contacts', CONTACTS, contacts(dana), 'Edit contact', 'Name', 'PATCH /contacts/c%2F1'],
  [
    'Device history',
    `GET ${NOTES}`,
    ok({ interventions: [{ id: 'n', title: 'Printer' }] }),
    'Edit service record',
    'Title',
    `PATCH ${NOTES}/n`,
  ],
])(
  '%s: a dead line frees the form, and what was saved is what is edited next',
  async (page, read, list, edit, field, write) => {
    await open(page);
    await answer(read, list);
    await press(edit);
    await type(field, 'Changed');
    await saveOver(read, list);
    await settle(20_000);
    expect(service.last(write).signal?.aborted).toBe(true);
    expect(shows(/^Change not saved: Can't reach/)).toBe(true);

    const older = service.last(read);
    await saveOver(read, list);
    await answer(write, ok({}));
    await answer(older, list);
    await press(edit);
    expect(screen.getByLabelText(field).props.value).toBe('Changed');
  },
);

test('a 401 signs out only when the session is really over', async () => {
  await open('Session history');
  service.on(SESSIONS, { status: 401 });
  service.on('POST /auth/refresh', { status: 503 });
  await answer(SESSIONS, { status: 401 });
  expect([shows('Could not load the session history.'), shows('No sessions')]).toEqual([
    true,
    false,
  ]);

  service.on('POST /auth/refresh', { status: 401 });
  await press('Retry');
  await settle(1000);
  expect(screen.getByRole('button', { name: 'Sign in' })).toBeOnTheScreen();
});

test('the history counts what a search leaves, and leads back into a session', async () => {
  await open('Session history');
  await answer(
    SESSIONS,
    ok([
      {
        id: '1',
        machineClientId: HOST,
        machineName: 'Office',
        startedAt: 'long ago',
        durationSeconds: 61,
      },
      {
        id: '2',
        machineClientId: '555666777',
        startedAt: '2026-03-01T09:00:00Z',
        durationSeconds: 3600,
      },
    ]),
  );
  expect([shows(/· long ago$/), shows('555 666 777'), shows('1h01')]).toEqual([true, true, true]);
  await type('Search by device, ID or email', 'off');
  expect([shows('555 666 777'), shows('1min01')]).toEqual([false, true]);

  const before = sockets.length;
  await press('Reconnect');
  expect(sockets).toHaveLength(before + 1);
});

test.each([
  [90, null, 90],
  [20, null, 20],
  [90, '2x', 90],
  [90, '3', 180],
  [90, '0', undefined],
  [90, '', undefined],
])(
  'an intervention of %i s whose minutes become %p is saved with %p',
  async (stored, typed, sent) => {
    await open('Device history');
    const note = { id: 'n', title: 'Printer', notes: 'Jam', category: 'audit', startedAt: '?' };
    const list = ok({ interventions: [{ ...note, durationSeconds: stored }], sessions: [] });
    await answer(`GET ${NOTES}`, list);
    await press('Edit service record');
    await type('Title', ' Scanner ');
    await type('Notes', '');
    if (typed !== null) await type('Duration (minutes)', typed);
    await saveOver(`GET ${NOTES}`, list);
    expect(service.last(`PATCH ${NOTES}/n`).body).toEqual({
      title: 'Scanner',
      category: 'audit',
      durationSeconds: sent,
    });
  },
);

test('an intervention of an organisation that the user does not manage has no buttons', async () => {
  await open('Device history');
  const note = { id: 'n', title: 'Printer', category: 'install', organizationId: 'theirs' };
  await answer(`GET ${NOTES}`, ok({ interventions: [note] }));
  expect(shows('Organization')).toBe(true);
  expect(screen.queryByRole('button', { name: /^(Edit|Delete) service/ })).toBeNull();

  await press('Add service record');
  await type('Title', 'Mail');
  await choose('Shared with Clinic');
  await press('Save');
  expect(service.last(`POST ${NOTES}`).body).toEqual({
    title: 'Mail',
    category: 'autre',
    organizationId: 'o',
  });
  await answer(`POST ${NOTES}`, { status: 400, body: { message: 'Too short.' } });
  expect(shows('Change not saved: Too short.')).toBe(true);
});

test('the support chat sends its last twenty messages, those that failed among them', async () => {
  const CHAT = 'POST /support/chat';
  const ask = async (question: string, ...reply: Parameters<HeldRequest['answer']>) => {
    await type('Write your question…', question);
    await press('Send');
    await answer(CHAT, ...reply);
  };
  await open('Support');
  for (let round = 1; round <= 9; round += 1) await ask(`q${round}`, ok({ answer: `a${round}` }));
  await ask('lost', 'unreachable');
  expect(shows(/^Can't reach the server/)).toBe(true);
  await ask('empty', ok({}));
  expect(shows(/^Something went wrong/)).toBe(true);
  await ask(' last ', ok({ answer: 'done' }));

  const kept = [2, 3, 4, 5, 6, 7, 8, 9].flatMap((round) => [`q${round}`, `a${round}`]);
  expect(service.last(CHAT).body).toEqual({
    messages: ['a1', ...kept, 'lost', 'empty', 'last'].map((content) => ({
      role: /^a\d/.test(content) ? 'assistant' : 'user',
      content,
    })),
  });
  expect([shows('a1'), shows('q2'), shows('done')]).toEqual([false, true, true]);
});
