// A sheet to choose one of many options, with a search where the list is long.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet } from '../BottomSheet';
import { TextField } from '../TextField';
import { space } from '../theme';
import { PickerList, type PickerRow } from './PickerList';
import { searchOptions } from './searchOptions';

type OptionPickerSheetProps = {
  visible: boolean;
  title: string;
  options: readonly PickerRow[];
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
            testID={testID && `${testID}-search`}
          />
        </View>
      )}
      <PickerList
        // What a search leaves begins at its top.
        key={search}
        rows={searchOptions(options, search)}
        selected={selected}
        onSelect={select}
        testID={testID}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: space.lg, paddingTop: space.md },
});
