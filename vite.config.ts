import react from '@vitejs/plugin-react'
import pxToRem from 'postcss-pxtorem'
import { defineConfig } from 'vitest/config'
import { appFilesWorker, listAppFiles, readFilesAhead } from './scripts/appFiles.ts'
import { compressFiles } from './scripts/compressFiles.ts'
import { allowHomeScreen } from './scripts/homeScreen.ts'
import { importWhole } from './scripts/importWhole.ts'
import { drawOpeningPicture } from './scripts/openingPicture.ts'
import { layerStyles, orderStyleLayers } from './scripts/styleLayers.ts'
import { buildSettings } from './src/shared/buildSettings.ts'

/** Long enough for a machine that does other things, too. */
const patience = { testTimeout: 300_000, hookTimeout: 300_000 }
const withBrowser = {
  environment: 'node',
  globalSetup: 'e2e/findBrowser.ts',
  expect: { poll: { timeout: 60_000 } },
  ...patience,
} as const

/**
 * The app, and what plays the phone for it in a browser while it starts. In a file of its own each of these could get
 * lost on the way, and nobody would ask for it again.
 */
const startFiles =
  /src\/main\.tsx$|\/capacitor-secure-storage\/.*\/web\.js$|@capacitor\/(preferences|device|geolocation)\/.*\/web\.js$/

const toRem = pxToRem({
  rootValue: 100,
  unitPrecision: 5,
  propList: ['*'],
  minPixelValue: 0.9,
  // The palette says how wide the canvas is, on which the root font size rests itself.
  selectorBlackList: [/^:root$/],
})

export default defineConfig({
  envPrefix: [...buildSettings],
  plugins: [
    react(),
    orderStyleLayers(),
    importWhole(),
    allowHomeScreen(),
    listAppFiles(),
    readFilesAhead(),
    drawOpeningPicture(),
    compressFiles(),
  ],
  css: {
    postcss: {
      // Lengths are written in the units of a canvas 375 wide; the root font size makes them follow the screen.
      plugins: [
        layerStyles(),
        {
          postcssPlugin: 'lengths-follow-the-screen',
          // At the very end, after `composes` has brought in the styles of other files.
          async OnceExit(root, { postcss }) {
            await postcss([toRem]).process(root, { from: root.source?.input.file })
          },
        },
      ],
    },
  },
  build: {
    target: 'safari15.4',
    manifest: true,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      input: ['index.html', appFilesWorker.source],
      output: {
        entryFileNames: ({ facadeModuleId }) =>
          facadeModuleId?.endsWith(appFilesWorker.source) ? appFilesWorker.built : 'assets/[name]-[hash].js',
        // What the first screen needs comes in three files, with all that they import, and not in a hundred.
        codeSplitting: {
          groups: [
            { name: 'start', test: startFiles, priority: 3 },
            { name: 'main', test: /src\/app\/main\/MainScreen\.tsx$/, priority: 2 },
            { name: 'home', test: /src\/home\/HomeMapPage\.tsx$/, priority: 1 },
            { name: 'features', test: /src\/home\/features\.tsx$/, priority: 0.5 },
            // Else a hundred small ones come, each of which makes the browser look through the whole page again.
            { name: 'styles', test: /\/src\/.*\.module\.css$/, priority: 0.2 },
            // Most pages show nothing to swipe through.
            { name: 'swiper', test: /\/node_modules\/swiper\//, priority: 0.1 },
            // What many pages need comes in one file with the first of them: each on its own takes a way to the server.
            { name: 'pages', minShareCount: 5 },
          ],
        },
      },
    },
  },
  test: {
    silent: 'passed-only',
    env: { TZ: process.env.TZ ?? 'Asia/Shanghai' },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,server,scripts}/**/*.test.{ts,tsx}'],
          setupFiles: ['scripts/slowClock.ts', 'scripts/patientWaits.ts'],
          environment: 'node',
          ...patience,
        },
      },
      {
        extends: true,
        test: { name: 'e2e', include: ['e2e/**/*.test.ts'], ...withBrowser },
      },
      {
        extends: true,
        test: { name: 'pictures', include: ['e2e/pictures.ts'], ...withBrowser },
      },
    ],
  },
})
