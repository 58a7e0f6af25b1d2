import { registerRootComponent } from 'expo';
import { App } from './src/app/App';
import { HOST_KEEP_ALIVE_TASK, hostKeepAliveTask } from './src/app/hostKeepAlive';
import { sweepScratchFiles } from './src/files/phone/storage';
import { registerBackgroundTask } from './src/platform/device/backgroundTask';

registerBackgroundTask(HOST_KEEP_ALIVE_TASK, hostKeepAliveTask);
registerRootComponent(App);
void sweepScratchFiles();
