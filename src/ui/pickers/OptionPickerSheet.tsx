// A sheet to choose one of many options, with a search where the list is long.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet } from '../BottomSheet';
import { TextField } from '../TextField';
import { space } from '../theme';
import { PickerList } from './PickerList';
import { searchOptions } from './searchOptions';

export type PickerOption = {
  code: string;
  label: string;
  /** Spoken in place of the label. */
  a11yLabel?: string;
  /** Draws a dot of this colour before the label. */
  dotColor?: string;
};

type OptionPickerSheetProps = {
  visible: boolean;
  title: string;
  options: readonly PickerOption[];
  selected: string | undefined;
  onSelect: (code: string) => void;
  onClose: () => void;
  searchable?: boolean;
  searchPlaceholder?: string;
  /** The search field, the rows and the dots build their own identifiers on it. */
  testID?: string;
};

export function OptionPickerSheet({
  visible,
  title,
  options,
  selected,
  onSelect,
  onClose,
  searchable = false,
  searchPlaceholder,
  testID,
}: OptionPickerSheetProps) {
  const [search, setSearch] = useState('');
  const id = (part: string) => (testID ? `${testID}-${part}` : undefined);

  const close = () => {
    setSearch('');
    onClose();
  };
  const select = (code: string) => {
    setSearch('');
    onSelect(code);
    onClose();
  };

  return (
    <BottomSheet visible={visible} title={title} onClose={close}>
      {searchable && (
        <View style={styles.search}>
          <TextField
            value={search}
            onChangeText={setSearch}
            placeholder={searchPlaceholder}
            autoCorrect={false}
            autoCapitalize="none"
            testID={id('search')}
          />
        </View>
      )}
      <PickerList
        rows={searchOptions(options, search).map((option) => ({
          ...option,
          testID: id(option.code),
          dotTestID: id(`dot-${option.code}`),
        }))}
        selected={selected}
        onSelect={select}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: space.lg, paddingTop: space.md },
});
