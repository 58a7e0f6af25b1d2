// The least that react-native-web can show: what opening the app is measured against.
import { registerRootComponent } from 'expo';
import { createElement } from 'react';
import { TextInput } from 'react-native';

registerRootComponent(() => createElement(TextInput, { 'aria-label': 'empty' }));
