// Addresses that `npm run dev` forwards to the sandbox: everything except the app's own files.
const sandbox = { target: `http://localhost:${process.env.SANDBOX_PORT}`, changeOrigin: false };

export default {
  '/settings.json': sandbox,
  '/backend': sandbox,
  '/sandbox': sandbox,
  '^/assets/bancard/.*\\.js$': sandbox,
};
