// A browser's field of several lines would begin with two.
import type { TextInputProps } from 'react-native';

export const growsFromOneLine: TextInputProps = { multiline: true, rows: 1 };
