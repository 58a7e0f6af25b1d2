// What the editable lists say, each in its own words.
export const RECORD_TEXTS = {
  contacts: {
    loadError: 'contacts.loadError',
    saveError: 'contacts.saveError',
    errShareForbidden: 'contacts.errShareForbidden',
    delete: 'contacts.delete',
    deleteConfirm: 'contacts.deleteConfirm',
    orgLabel: 'contacts.orgLabel',
    orgPersonal: 'contacts.orgPersonal',
    orgShared: 'contacts.orgShared',
    orgHint: 'contacts.orgHint',
  },
  interventions: {
    loadError: 'interventions.loadError',
    saveError: 'interventions.saveError',
    errShareForbidden: 'interventions.errShareForbidden',
    delete: 'interventions.delete',
    deleteConfirm: 'interventions.deleteConfirm',
    orgLabel: 'interventions.orgLabel',
    orgPersonal: 'interventions.orgPersonal',
    orgShared: 'interventions.orgShared',
    orgHint: 'interventions.orgHint',
  },
} as const;

export type RecordKind = keyof typeof RECORD_TEXTS;
