// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

/// Takes coins, gives shares whose worth rises with time, and pays out what has waited in its exit queue. It starts with
/// coins of its own, from which the rewards come.
contract StakingVault {
    struct Exit {
        uint256 ticket;
        uint256 timestamp;
        uint256 shares;
    }

    uint256 private constant WAD = 1e18;
    /// What a share earns in a year: 3.1 %.
    uint256 public constant YEARLY_WAD = 0.031e18;
    uint256 public constant EXIT_WAIT = 4 days;

    uint256 public immutable startedAt = block.timestamp;
    uint256 public totalShares;
    mapping(address => uint256) public getShares;
    /// What an account has paid in and not taken out or put into the queue, rewards not counted.
    mapping(address => int256) private paidIn;
    mapping(address => Exit[]) private exits;
    uint256 private lastTicket;

    event Deposited(address indexed caller, address indexed receiver, uint256 assets, uint256 shares, address referrer);
    event ExitQueueEntered(address indexed owner, address indexed receiver, uint256 positionTicket, uint256 shares);
    event ExitedAssetsClaimed(address indexed receiver, uint256 positionTicket, uint256 withdrawnAssets);

    receive() external payable {}

    function rate() public view returns (uint256) {
        return rateAt(block.timestamp);
    }

    function rateAt(uint256 time) private view returns (uint256) {
        return WAD + (YEARLY_WAD * (time - startedAt)) / 365 days;
    }

    function convertToAssets(uint256 shares) public view returns (uint256) {
        return (shares * rate()) / WAD;
    }

    function convertToShares(uint256 assets) public view returns (uint256) {
        return (assets * WAD) / rate();
    }

    function totalAssets() external view returns (uint256) {
        return convertToAssets(totalShares);
    }

    function deposit(address receiver, address referrer) external payable returns (uint256 shares) {
        require(msg.value > 0 && receiver != address(0), "nothing to stake");
        shares = convertToShares(msg.value);
        totalShares += shares;
        getShares[receiver] += shares;
        paidIn[receiver] += int256(msg.value);
        emit Deposited(msg.sender, receiver, msg.value, shares, referrer);
    }

    function enterExitQueue(uint256 shares, address receiver) external returns (uint256 positionTicket) {
        require(shares > 0 && getShares[msg.sender] >= shares, "not so many shares");
        getShares[msg.sender] -= shares;
        totalShares -= shares;
        paidIn[msg.sender] -= int256(convertToAssets(shares));
        positionTicket = ++lastTicket;
        exits[receiver].push(Exit(positionTicket, block.timestamp, shares));
        emit ExitQueueEntered(msg.sender, receiver, positionTicket, shares);
    }

    /// What an exit is paid, once it has waited long enough. It earns until then.
    function exitedAssets(Exit memory exit) public view returns (uint256) {
        uint256 endsAt = exit.timestamp + EXIT_WAIT;
        return block.timestamp < endsAt ? 0 : (exit.shares * rateAt(endsAt)) / WAD;
    }

    /// What a claim with the same words pays now: what is left, what has left, and its worth.
    function calculateExitedAssets(
        address receiver,
        uint256 positionTicket,
        uint256 timestamp,
        uint256 exitQueueIndex
    ) external view returns (uint256 leftShares, uint256 exitedShares, uint256 assets) {
        Exit[] memory list = exits[receiver];
        for (uint256 i = 0; i < list.length; i++) {
            if (list[i].ticket != positionTicket) continue;
            if (list[i].timestamp != timestamp || exitQueueIndex != positionTicket) break;
            assets = exitedAssets(list[i]);
            if (assets > 0) exitedShares = list[i].shares;
            else leftShares = list[i].shares;
            break;
        }
    }

    function claimExitedAssets(uint256 positionTicket, uint256 timestamp, uint256 exitQueueIndex) external {
        Exit[] storage list = exits[msg.sender];
        for (uint256 i = 0; i < list.length; i++) {
            if (list[i].ticket != positionTicket) continue;
            require(list[i].timestamp == timestamp && exitQueueIndex == positionTicket, "another exit");
            uint256 assets = exitedAssets(list[i]);
            require(assets > 0, "not yet");
            list[i] = list[list.length - 1];
            list.pop();
            (bool isPaid, ) = msg.sender.call{value: assets}("");
            require(isPaid, "not taken");
            emit ExitedAssetsClaimed(msg.sender, positionTicket, assets);
            return;
        }
        revert("no such exit");
    }

    /// Several calls at once, as their sender.
    function multicall(bytes[] calldata calls) external {
        for (uint256 i = 0; i < calls.length; i++) {
            (bool isDone, bytes memory reason) = address(this).delegatecall(calls[i]);
            if (isDone) continue;
            assembly {
                revert(add(reason, 32), mload(reason))
            }
        }
    }

    /// All that the staking service tells of an account. `exited` has what each exit can be claimed for, 0 for not yet.
    function describe(
        address owner
    ) external view returns (uint256 assets, int256 rewards, Exit[] memory queue, uint256[] memory exited) {
        assets = convertToAssets(getShares[owner]);
        rewards = int256(assets) - paidIn[owner];
        queue = exits[owner];
        exited = new uint256[](queue.length);
        for (uint256 i = 0; i < queue.length; i++) exited[i] = exitedAssets(queue[i]);
    }
}
