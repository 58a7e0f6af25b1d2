// A card that edits one of the user's organisations at a time. Its form begins afresh with each
// organisation, so nothing typed for one can be saved to another.
import { Fragment, type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { OrgMembership } from '#/api/organizations';
import { chosen } from '#/ui/chosen';
import { font, radius, space, useColors } from '#/ui/theme';
import { FormCard, OutcomeLine, Paragraph } from '../../shared/Form';
import { type FormRequest, useRequest } from '../../shared/useRequest';

/**
 * The form writes to `orgId` and reports through `request`. The card owns both and shows the
 * outcome itself, below whatever the form draws.
 */
export type OrganizationFormProps = { orgId: string; request: FormRequest };

type OrganizationCardProps = {
  description: string;
  memberships: readonly OrgMembership[];
  children: (form: OrganizationFormProps) => ReactNode;
};

/**
 * The card holds the choice and a single request, and hands both to `children`, a function that
 * draws the form. With an empty list `orgId` stays undefined and no form is drawn at all.
 */
export function OrganizationCard({ description, memberships, children }: OrganizationCardProps) {
  const colors = useColors();
  const request = useRequest();
  const organizations = memberships.map(({ organization }) => organization);
  // Undefined until the check below picks the first organisation, which happens within the first
  // render.
  const [orgId, setOrgId] = useState<string>();

  const choose = (id: string | undefined) => {
    // The check below calls this while rendering. Without this return, an empty list would set
    // undefined over undefined in every render, and React would stop with too many re-renders.
    if (id === orgId) return;
    // The request outlives the switch, since the key further down renews the form alone. What it
    // told about one organisation must not stand under the next.
    request.tell(null);
    setOrgId(id);
  };
  // The list is read anew with every token, in any order: the choice stands while it is in it.
  if (!organizations.some(({ id }) => id === orgId)) choose(organizations[0]?.id);

  // Pills appear from two organisations on, and are disabled while the request is busy, so that a
  // tap cannot change the organisation under a running call. The key on the Fragment makes React
  // drop the old form's state.
  return (
    <FormCard>
      <Paragraph>{description}</Paragraph>
      {organizations.length > 1 && (
        <View style={styles.pills}>
          {organizations.map(({ id, name }) => (
            <Pressable
              key={id}
              role="button"
              aria-label={name}
              {...chosen(id === orgId)}
              disabled={request.busy}
              onPress={() => choose(id)}
              style={({ pressed }) => [
                styles.pill,
                { borderColor: colors.borderStrong },
                id === orgId && { borderColor: colors.accent, backgroundColor: colors.accentSoft },
                (pressed || request.busy) && styles.dimmed,
              ]}
            >
              <Text
                numberOfLines={1}
                style={[styles.name, { color: id === orgId ? colors.text : colors.subtext }]}
              >
                {name}
              </Text>
            </Pressable>
          ))}
        </View>
      )}
      {orgId && <Fragment key={orgId}>{children({ orgId, request })}</Fragment>}
      <OutcomeLine outcome={request.outcome} />
    </FormCard>
  );
}

const styles = StyleSheet.create({
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  pill: {
    maxWidth: '100%',
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: space.lg,
    borderRadius: radius.pill,
    borderWidth: 1,
  },
  dimmed: { opacity: 0.6 },
  name: { fontSize: font.label, fontWeight: '600' },
});
