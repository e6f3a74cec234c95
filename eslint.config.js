/*
 * Builds the lint rules of the whole project, and with them the layers of its folders. One
 * function turns a list of forbidden folders into two rules, one for import statements and one for
 * `import()`, and the config calls it once for each layer. Blocks further down take precedence
 * over those above them, so their order is part of the rules.
 */
import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import typescript from 'typescript-eslint';

const bundleTwice = 'The whole package pulls every lazy page into the first screen: import from its subpath.';
const wholePackages = ['@ionic/angular', 'ionicons'].map(name => ({
  name,
  message: bundleTwice,
  allowTypeImports: true,
}));

/**
 * Catches a class property that starts with `input.required(…)` and has no written type. `id:
 * Needed<string> = input.required()` passes, and so does a plain `input()`.
 */
const neededInput = {
  selector:
    'PropertyDefinition:not([typeAnnotation]) > CallExpression[callee.object.name="input"][callee.property.name="required"]',
  message: 'Declare what a page needs as `Needed<…>`: only then does a push without it not compile.',
};

/** Imports point one way. Types may be read from above, values may not. */
function importsNothingFrom(folders, message, { packages = '', syntax = [] } = {}) {
  // With `server|tests` this matches `../../server/http/x` and `./tests`, but not `../observer`,
  // because the name must fill a whole step of the path. The selector below writes the same
  // pattern between slashes, so its own slashes have to be escaped there.
  const upward = `^\\.\\.?/(.*/)?(${folders})(/|$)`;
  return {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        paths: wholePackages,
        patterns: [
          { regex: upward, message, allowTypeImports: true },
          ...(packages ? [{ regex: packages, message, allowTypeImports: true }] : []),
        ],
      },
    ],
    'no-restricted-syntax': [
      'error',
      ...syntax,
      { selector: `ImportExpression[source.value=/${upward.replaceAll('/', '\\/')}/]`, message },
    ],
  };
}

/**
 * Where several blocks match a file, the last one that sets a rule replaces its options whole;
 * nothing is merged. That is why each narrower folder repeats the names its wider block forbids.
 * The tests in text and records are left out of their strict block and fall back to the one for
 * all of src.
 */
export default defineConfig(
  globalIgnores(['dist/', '.angular/', '.data/', 'android*/', 'ios*/']),
  js.configs.recommended,
  {
    rules: {
      eqeqeq: ['error', 'smart'],
      'no-empty': ['error', { allowEmptyCatch: true }],
      'no-control-regex': 'off',
    },
  },
  {
    files: ['**/*.{js,mjs,cjs}'],
    languageOptions: {
      globals: {
        __dirname: false,
        AbortController: false,
        AbortSignal: false,
        console: false,
        process: false,
        performance: false,
        setTimeout: false,
        URL: false,
        fetch: false,
      },
    },
  },
  {
    files: ['**/*.ts'],
    extends: [typescript.configs.recommended],
    rules: {
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },

  // pages → components → providers → device, text, records, pipes
  { files: ['src/**/*.ts'], rules: importsNothingFrom('server|tests', "The app does not know its server's code.") },
  {
    files: ['src/pages/**/*.ts'],
    rules: importsNothingFrom('server|tests|app', 'A page does not know how the app starts.'),
  },
  {
    files: ['src/pages/**/*.page.ts'],
    rules: importsNothingFrom('server|tests|app', 'A page does not know how the app starts.', {
      syntax: [neededInput],
    }),
  },
  {
    files: ['src/components/**/*.ts'],
    rules: importsNothingFrom(
      `server|tests|app|pages`,
      'A component knows no page: open it by name through providers/navigation.',
    ),
  },
  {
    files: ['src/providers/**/*.ts'],
    rules: importsNothingFrom(`server|tests|app|pages|components`, 'A provider knows no page and no component.'),
  },
  {
    files: ['src/{device,pipes}/**/*.ts'],
    rules: importsNothingFrom(
      `server|tests|app|pages|components|providers`,
      'Device facilities and pipes know nothing above them.',
    ),
  },
  {
    files: ['src/{text,records}/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: importsNothingFrom(
      'server|tests|app|pages|components|providers|device|pipes',
      'Texts and records know nobody: the server runs these files too.',
      { packages: '^@(angular|ionic|capacitor)/' },
    ),
  },
  {
    files: ['server/**/*.ts'],
    rules: importsNothingFrom('src/(?!records/|text/)[^/]+', 'The server shares only records/ and text/ with the app.'),
  },
);
