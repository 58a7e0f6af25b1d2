// Android's bundle holds all that `import()` asks for, and gives it a moment later. Jest does so too.
const importFromTheBundle = ({ template }) => ({
  visitor: {
    CallExpression(call) {
      if (call.node.callee.type !== 'Import') return;
      const [name] = call.node.arguments;
      call.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${name}))`);
    },
  },
});

module.exports = (api) => ({
  presets: ['babel-preset-expo'],
  plugins: api.env('test') ? [importFromTheBundle] : [],
});
