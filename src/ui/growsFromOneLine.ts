// A field of several lines that begins as one. Android's grows by itself; told a number of rows, it
// would keep to that.
import type { TextInputProps } from 'react-native';

export const growsFromOneLine: TextInputProps = { multiline: true };
