// Android's engine has no plural rules of its own.
import 'intl-pluralrules';
