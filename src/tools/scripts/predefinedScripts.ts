// The repairs that come with the app. They run in PowerShell, as SYSTEM.
import type { TextKey } from '#/i18n/i18n';

type Risk = 'safe' | 'warn';

export type PredefinedScript = {
  id: string;
  nameKey: TextKey;
  descKey: TextKey;
  script: string;
  risk: Risk;
  warningKey?: TextKey;
};

// Anybody can put a link to anywhere into these folders, also while they are being emptied. A link goes
// as the link that it is. While a file is held open in a folder, Windows lets nobody rename that folder
// or make a link of it. A name that ends in a dot or a blank would be read as another path.
const CLEAN_TEMP = String.raw`function Test-Attribute([string]$path, [IO.FileAttributes]$wanted) {
  [IO.File]::GetAttributes($path).HasFlag($wanted)
}
function Clear-Folder([string]$path) {
  $held = $null
  try {
    if (Test-Attribute $path ReparsePoint) { return }
    $name = [IO.Path]::Combine($path, [IO.Path]::GetRandomFileName())
    $held = [IO.File]::Create($name, 1, [IO.FileOptions]::DeleteOnClose)
    if (Test-Attribute $path ReparsePoint) { return }
    foreach ($item in [IO.Directory]::GetFileSystemEntries($path)) {
      if ($item -eq $name -or $item -match '[.\s]$') { continue }
      try {
        if (Test-Attribute $item ReadOnly) { [IO.File]::SetAttributes($item, [IO.FileAttributes]::Normal) }
        if (Test-Attribute $item Directory) {
          Clear-Folder $item
          [IO.Directory]::Delete($item, $false)
        } else {
          [IO.File]::Delete($item)
        }
      } catch { }
    }
  } catch { } finally {
    if ($held) { $held.Dispose() }
  }
}
foreach ($dir in @($env:TEMP, 'C:\Windows\Temp')) { if ($dir) { Clear-Folder $dir } }
Write-Output 'Nettoyage termine.'`;

// The services start again whatever became of the folder.
const REPAIR_WINDOWS_UPDATE = String.raw`Stop-Service wuauserv -Force -ErrorAction SilentlyContinue
Stop-Service bits -Force -ErrorAction SilentlyContinue
$dir = 'C:\Windows\SoftwareDistribution'
$failure = $null
if (Test-Path $dir) {
  try { Rename-Item $dir ($dir + '.old' + (Get-Date -Format 'yyyyMMddHHmm')) -Force -ErrorAction Stop } catch { $failure = $_ }
}
Start-Service wuauserv -ErrorAction SilentlyContinue
Start-Service bits -ErrorAction SilentlyContinue
if ($failure) { Write-Error "Impossible de renommer SoftwareDistribution : $failure"; exit 1 }
Write-Output 'Windows Update repare. Relancez Windows Update.'`;

export const PREDEFINED_SCRIPTS: readonly PredefinedScript[] = [
  {
    id: 'flush-dns',
    nameKey: 'scriptsLibrary.repairs.flushDns.name',
    descKey: 'scriptsLibrary.repairs.flushDns.desc',
    script: 'ipconfig /flushdns',
    risk: 'safe',
  },
  {
    id: 'restart-spooler',
    nameKey: 'scriptsLibrary.repairs.restartSpooler.name',
    descKey: 'scriptsLibrary.repairs.restartSpooler.desc',
    script: 'Restart-Service Spooler -Force',
    risk: 'safe',
  },
  {
    id: 'restart-dns-client',
    nameKey: 'scriptsLibrary.repairs.restartDnsClient.name',
    descKey: 'scriptsLibrary.repairs.restartDnsClient.desc',
    script:
      'try { Restart-Service Dnscache -Force -ErrorAction Stop } catch { Write-Warning "Impossible de redemarrer Dnscache : $_"; exit 1 }',
    risk: 'safe',
  },
  {
    id: 'clean-temp',
    nameKey: 'scriptsLibrary.repairs.cleanTemp.name',
    descKey: 'scriptsLibrary.repairs.cleanTemp.desc',
    script: CLEAN_TEMP,
    risk: 'safe',
  },
  {
    id: 'repair-windows-update',
    nameKey: 'scriptsLibrary.repairs.repairWindowsUpdate.name',
    descKey: 'scriptsLibrary.repairs.repairWindowsUpdate.desc',
    script: REPAIR_WINDOWS_UPDATE,
    risk: 'warn',
  },
  {
    id: 'reset-winsock',
    nameKey: 'scriptsLibrary.repairs.resetWinsock.name',
    descKey: 'scriptsLibrary.repairs.resetWinsock.desc',
    script: 'netsh winsock reset',
    risk: 'warn',
    warningKey: 'scriptsLibrary.warnRebootRequired',
  },
  {
    id: 'sfc-scannow',
    nameKey: 'scriptsLibrary.repairs.sfcScanNow.name',
    descKey: 'scriptsLibrary.repairs.sfcScanNow.desc',
    script: 'sfc /scannow',
    risk: 'warn',
    warningKey: 'scriptsLibrary.warnLongDuration',
  },
];
